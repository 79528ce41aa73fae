"""What the core holds between calls: the document that it took over, its settings, the port, the counts."""
import asyncio
import errno
import json
import os
import sys

import journal
from document import entries, read_checked
from listener import Listener, ListenerFailure
from outbounds import Outbounds
from providers import Provider
from rules import Rules, with_inline_sets
from switches import DIRECTORY
from tracked import request_event
from traffic import Traffic
from yaml_reader import Fault

# The settings that it acts on, as they are unless the document says otherwise.
SETTINGS = {"mode": "rule", "mixed-port": 0, "allow-lan": False, "log-level": "info", "tun": {}}
LOG_LEVELS = ["debug", "info", "warning", "error", "silent"]
CHOICES = {"mode": ["rule", "global", "direct"], "log-level": LOG_LEVELS}


def _settings_in(source):
    settings = {key: usual if source.get(key) is None else source[key] for key, usual in SETTINGS.items()}
    for key, value in settings.items():
        if type(value) is not type(SETTINGS[key]) or value not in CHOICES.get(key, [value]):
            raise Fault(f'"{key}" can\'t be {value}')
    return settings


def _may_make_interfaces():
    """Whether this file belonged to root with the set-user-id bit when the process started."""
    try:
        with open(os.path.join(DIRECTORY, "mac.json"), encoding="utf-8") as file:
            return os.path.abspath(sys.argv[0]) in json.load(file).get("privileged", [])
    except FileNotFoundError:
        return False


class Core:
    def __init__(self, send_event):
        self.send_event = send_event
        self.home = None
        self.outbounds = Outbounds({}, {})
        self.providers = {}
        self.traffic = Traffic()
        self.sends_logs = False
        self._rules = Rules([])
        self._settings = SETTINGS
        self._has_document = False
        self._is_started = False
        self._listener = Listener(self._route, self.traffic, self._log)
        self._may_make_interfaces = _may_make_interfaces()
        self._changing = asyncio.Lock()
        self._follow_up = []  # tasks that belong to the present document

    async def set_up(self, selected, test_url):
        """Takes over the document in the home directory. Answers why not, or ""."""
        path = os.path.join(self.home, "config.yaml")

        def load():
            document = read_checked(path)
            settings = self._settings if document is None else _settings_in(document)
            parts = document or {}
            providers = entries(parts, "proxy-providers", dict).items()
            providers = {name: Provider(name, provider, self.home) for name, provider in providers}
            rules = Rules(with_inline_sets(entries(parts, "rules"), entries(parts, "rule-providers", dict)))
            return document is None, settings, Outbounds(parts, selected), rules, providers

        async with self._changing:
            try:
                is_empty, settings, outbounds, rules, providers = await asyncio.to_thread(load)
            except Fault as fault:
                return str(fault)
            await self._adjust(settings, self._is_started)
            self.outbounds, self._rules, self.providers, self._has_document = outbounds, rules, providers, True

        for task in self._follow_up:
            task.cancel()
        loading = [self._load_provider(provider) for provider in providers.values()]
        checking = [self._check_health(*check) for check in outbounds.health_checks(test_url)]
        self._follow_up = [asyncio.create_task(work) for work in loading + checking]
        return f"{path} is empty" if is_empty else ""

    async def update(self, settings):
        """Changes settings alone. Answers why not, or ""."""
        async with self._changing:
            try:
                await self._adjust(_settings_in(settings), self._is_started)
            except Fault as fault:
                return str(fault)
            return ""

    async def start_listener(self):
        async with self._changing:
            if self._has_document:
                await self._adjust(self._settings, True)
            return self._has_document

    async def stop_listener(self):
        async with self._changing:
            await self._adjust(self._settings, False)
            self.close_connections()
            return True

    def close_connections(self):
        self._listener.close_connections()

    async def _adjust(self, settings, is_started):
        """Brings the port in line. If that fails, all stays as it was."""
        if is_started and settings["tun"].get("enable") and not self._may_make_interfaces:
            details = {"listener": "tun", "reason": "access_denied", "os_error_code": errno.EPERM}
            raise ListenerFailure("The virtual interface can't be made: operation not permitted", **details)
        host = "0.0.0.0" if settings["allow-lan"] else "127.0.0.1"
        port = settings["mixed-port"]
        await self._listener.listen((host, port) if is_started and port else None)
        self._settings, self._is_started = settings, is_started

    async def _load_provider(self, provider):
        try:
            self.outbounds.add_provided(provider.name, await asyncio.to_thread(provider.load))
            self.send_event("loaded", provider.name)
        except (OSError, ValueError, Fault) as error:
            self._log("warning", f"The provider {provider.name} can't be loaded: {error}")

    async def _check_health(self, member, url):
        self.send_event("delay", await self.outbounds.measure(member, url, 5000))

    def _log(self, level, text):
        if self.sends_logs and LOG_LEVELS.index(level) >= LOG_LEVELS.index(self._settings["log-level"]):
            self.send_event("log", {"LogLevel": level, "Payload": text})

    def _route(self, host, port, client):
        """Decides which way a connection takes, and tells the program and the journal."""
        rule, payload, target = "", "", "DIRECT"
        if self._settings["mode"] == "global":
            target = "GLOBAL"
        elif self._settings["mode"] == "rule":
            rule, payload, target = self._rules.find(host, port) or (rule, payload, target)
        chains = self.outbounds.chain(target)
        journal.note_connection(host, port, rule, chains)
        self.send_event("request", request_event(client, host, port, rule, payload, chains))
        self._log("info", f"{client[0]}:{client[1]} to {host}:{port} by {rule or self._settings['mode']}, {chains}")
        return chains

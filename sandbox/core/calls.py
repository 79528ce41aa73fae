"""The calls that the program makes, each with the arguments that it must come with."""
import asyncio
import gc
import os
import shutil

import yaml_reader
from document import read_checked
from yaml_reader import Fault


class CallFailure(Exception):
    def __init__(self, code, message, details=None):
        super().__init__(message)
        self.body = {"code": code, "message": message, "details": details}


def _home(core):
    if core.home is None:
        raise CallFailure("core_not_initialised", "initClash must come first")
    return core.home


def _initialise(core, arguments):
    if not os.path.isdir(arguments["home-dir"]):
        return False
    core.home = arguments["home-dir"]
    return True


async def _get_config(core, path):
    try:
        config = await asyncio.to_thread(yaml_reader.read, path)
    except Fault as fault:
        raise CallFailure("config_invalid", str(fault)) from fault
    if not isinstance(config, dict):
        raise CallFailure("config_invalid", f"{path} holds no map")
    return {"rule" if key == "rules" else key: value for key, value in config.items()}


async def _validate_config(core, path):
    try:
        return f"{path} is empty" if await asyncio.to_thread(read_checked, path) is None else ""
    except Fault as fault:
        return str(fault)


async def _set_up_config(core, arguments):
    _home(core)
    return await core.set_up(arguments["selected-map"], arguments["test-url"])


UPDATED = {
    "tun",
    "mixed-port",
    "allow-lan",
    "find-process-mode",
    "mode",
    "log-level",
    "ipv6",
    "tcp-concurrent",
    "external-controller",
    "unified-delay",
    "geo-auto-update",
    "geo-update-interval",
}


async def _update_config(core, settings):
    _home(core)
    if wrong := UPDATED ^ settings.keys():
        return f'Missing or unknown: {", ".join(sorted(wrong))}'
    return await core.update(settings)


async def _start_listener(core, _):
    _home(core)
    return await core.start_listener()


async def _test_delay(core, arguments):
    return await core.outbounds.measure(arguments["proxy-name"], arguments["test-url"], arguments["timeout"])


def _reset_traffic(core, _):
    core.traffic.reset()
    return True


def _close_connections(core, _):
    core.close_connections()
    return True


def _send_logs(wanted):
    def switch(core, _):
        core.sends_logs = wanted
        return True

    return switch


def _memory(core, _):
    with open("/proc/self/statm", encoding="ascii") as file:
        return int(file.read().split()[1]) * os.sysconf("SC_PAGE_SIZE")


def _collect_garbage(core, _):
    gc.collect()
    return True


def _clear_effect(core, profile):
    if core.home:
        shutil.rmtree(os.path.join(core.home, "profiles/providers", str(profile)), ignore_errors=True)
    return ""


def _provider(core, name):
    return core.providers[name].describe() if name in core.providers else None


async def update_geo_data(core, name, failure):
    """Fetches nothing: the sandbox has no rules that need these files."""
    kind = {"GEOIP": "GeoIP", "GEOSITE": "GeoSite"}.get(name, name)
    core.send_event("geoUpdate", {"type": kind, "updating": True})
    await asyncio.sleep(0.3)
    outcome = {"type": kind, "updating": False, "skipped": False}
    core.send_event("geoUpdate", {**outcome, "error": failure} if failure else outcome)
    return failure


# Method: type of its arguments (a map of types for an object), function.
CALLS = {
    "getIsInit": (None, lambda core, _: core.home is not None),
    "initClash": ({"home-dir": str, "version": int}, _initialise),
    "getConfig": (str, _get_config),
    "validateConfig": (str, _validate_config),
    "setupConfig": ({"selected-map": dict, "test-url": str}, _set_up_config),
    "updateConfig": (dict, _update_config),
    "startListener": (None, _start_listener),
    "stopListener": (None, lambda core, _: core.stop_listener()),
    "getProxies": (None, lambda core, _: core.outbounds.describe()),
    "changeProxy": (
        {"group-name": str, "proxy-name": str},
        lambda core, chosen: core.outbounds.choose(chosen["group-name"], chosen["proxy-name"]),
    ),
    "asyncTestDelay": ({"proxy-name": str, "timeout": int, "test-url": str}, _test_delay),
    "getTraffic": (bool, lambda core, without_direct: core.traffic.rate(without_direct)),
    "getTotalTraffic": (bool, lambda core, without_direct: core.traffic.total(without_direct)),
    "resetTraffic": (None, _reset_traffic),
    "closeConnections": (None, _close_connections),
    "resetConnections": (None, lambda core, _: True),
    "getExternalProviders": (None, lambda core, _: [provider.describe() for provider in core.providers.values()]),
    "getExternalProvider": (str, _provider),
    "updateGeoData": (str, lambda core, name: update_geo_data(core, name, "")),
    "startLog": (None, _send_logs(True)),
    "stopLog": (None, _send_logs(False)),
    "getMemory": (None, _memory),
    "forceGc": (None, _collect_garbage),
    "clearEffect": (int, _clear_effect),
}


def _fit(value, kind):
    if isinstance(kind, dict):
        return type(value) is dict and value.keys() == kind.keys() and all(_fit(value[key], kind[key]) for key in kind)
    return value is None if kind is None else type(value) is kind


async def answer(core, method, arguments):
    if method not in CALLS:
        raise CallFailure("unsupported_method", f"{method} isn't supported")
    kind, function = CALLS[method]
    if not _fit(arguments, kind):
        raise CallFailure("invalid_arguments", f"{method} can't be called with {arguments}")
    result = function(core, arguments)
    return await result if asyncio.iscoroutine(result) else result

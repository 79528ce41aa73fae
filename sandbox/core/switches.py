"""What a test makes the core do, by the file "core.json" in the sandbox's directory. It is read anew each time.

{
  "answers": {"changeProxy": "refused"},              a result in place of the usual one
  "errors": {"getConfig": {"code": …, "message": …}}, a failure
  "delays": {"setupConfig": 2000},                    milliseconds between what a call does and its reply
  "silent": ["getProxies"],                           calls that do nothing and get no reply
  "nodes": {"Tokyo": 35, "Oslo": -1, "Rome": "hang"}, latencies; a dead node, which carries nothing; one that fails late
  "hosts": {"example.com": "127.0.0.1:8080"},         where connections to a host really go; *.tarsil.test is here
  "process": {"connect": false, "ignoreTerm": true, "exitAfter": 500}
}

In the first three a list may stand in place of a value: each call uses up one entry, and null changes nothing. How many
are used up is counted in a file of its own, since this one belongs to who writes it; in a new file each list begins anew.
"""
import json
import os
import zlib

DIRECTORY = os.environ.get("TARSIL_SANDBOX", ".")
PATH = os.path.join(DIRECTORY, "core.json")
USED_PATH = os.path.join(DIRECTORY, "core-used.json")


def read():
    return _read_with_stamp()[1]


def _read_with_stamp():
    """The switches, after a stamp that differs whenever the file was written anew."""
    try:
        with open(PATH, encoding="utf-8") as file:
            state = os.fstat(file.fileno())
            stamp = f"{state.st_ino} {state.st_mtime_ns} {state.st_size}"
            return stamp, json.loads(file.read() or "{}")  # it is empty for the moment in which somebody writes it
    except FileNotFoundError:
        return "", {}


def take(method):
    """What is set for one call under each of the first four keys; None or False for nothing."""
    stamp, switches = _read_with_stamp()
    taken = {"silent": method in switches.get("silent", [])}
    for kind in ("answers", "errors", "delays"):
        value = switches.get(kind, {}).get(method)
        if isinstance(value, list):
            position = _next_position(stamp, f"{kind} {method}")
            value = value[position] if position < len(value) else None
        taken[kind] = value
    return taken


def _next_position(stamp, name):
    """The core may be started anew in between, so it isn't kept in memory."""
    try:
        with open(USED_PATH, encoding="utf-8") as file:
            used = json.load(file)
    except (FileNotFoundError, ValueError):
        used = {}
    if used.get("stamp") != stamp:
        used = {"stamp": stamp, "entries": {}}
    position = used["entries"].get(name, 0)
    used["entries"][name] = position + 1
    with open(USED_PATH, "w", encoding="utf-8") as file:
        json.dump(used, file)
    return position


def real_address(host, port):
    """Where a connection to this host is to go."""
    address = read().get("hosts", {}).get(host)
    if not address:
        return "127.0.0.1" if host.endswith(".tarsil.test") else host, port
    host, _, port = address.rpartition(":")
    return host, int(port)


class Latencies(dict):
    """From a node's name to its latency in ms: below 0 for a dead node, infinite for one that never answers."""

    def __init__(self):
        nodes = read().get("nodes", {})
        super().__init__({name: float("inf") if ms == "hang" else ms for name, ms in nodes.items()})

    def __missing__(self, name):
        self[name] = 20 + zlib.crc32(name.encode()) % 180  # as good as any, and the same each time
        return self[name]

"""Files in the sandbox's directory through which a test follows the core, one JSON value a line.

core-calls.jsonl        each call: {time, pid, method, arguments, answer}
core-connections.jsonl  each connection through the port: {host, port, rule, chains}
core-events.jsonl       a line that is appended here is sent to the program as an event: {type, data}
"""
import json
import os
import time

from switches import DIRECTORY

EVENTS = os.path.join(DIRECTORY, "core-events.jsonl")


def to_json(value):
    return json.dumps(value, ensure_ascii=False, separators=(",", ":"))


def _append(name, line):
    with open(os.path.join(DIRECTORY, name), "a", encoding="utf-8") as file:
        file.write(line + "\n")


def note_call(method, arguments, answer):
    """The answer comes as JSON already, since some are large."""
    call = to_json({"time": time.time(), "pid": os.getpid(), "method": method, "arguments": arguments})
    _append("core-calls.jsonl", f'{call[:-1]},"answer":{answer}}}')


def note_connection(host, port, rule, chains):
    _append("core-connections.jsonl", to_json({"host": host, "port": port, "rule": rule, "chains": chains}))


# How much of the events was there before this process, or is sent.
_seen = os.path.getsize(EVENTS) if os.path.exists(EVENTS) else 0


def new_events():
    """The lines that were appended since the last look, as they are."""
    global _seen
    if not os.path.exists(EVENTS) or os.path.getsize(EVENTS) <= _seen:
        return []
    with open(EVENTS, "rb") as file:
        file.seek(_seen)
        whole = file.read().rpartition(b"\n")[0]
    if not whole:
        return []
    _seen += len(whole) + 1
    return whole.decode().split("\n")

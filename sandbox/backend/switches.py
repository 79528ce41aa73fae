"""What a test or a person wants otherwise than usual: backend.json, which may change at any time.

    {"answers": {"a /api/v1/guest/comm/config": {"delay": 500, "status": 503, "body": {"message": "…"}},
                 "op:get_nodes": [{"error": "rate_limited"}, null, {"drop": "after"}]},
     "refuse": ["a"],
     "config": {"hosts": ["https://localhost:{secureA}"]},
     "registration": {"is_invite_force": 1},
     "accounts": {"secure@tarsil.test": {"expired_at": 0}}}

answers: by path or gateway operation, with "a " or "b " before it for one host alone. A list gives one entry a request;
    null, or its end, is the usual answer. An action may have
    "delay": milliseconds before anything else;
    "drop": "before" or "after" the request took effect, the connection closes without an answer;
    "status", "body": the whole answer, without effect. For an operation, "body" alone is the payload that is sealed;
    "seconds": how long the body takes to come;
    "cut": after so many bytes of the body the connection closes;
    "error": the code with which the gateway refuses an operation;
    "tamper": the member of an envelope that is spoiled after it was signed.
refuse: hosts of the API ("a", "b") or single ports ("configA") that are closed.
config: members of the remote configuration. The name of a port in braces stands for its number.
registration: members of the rules for new accounts.
accounts: members of an account, by e-mail.
plans: members of a plan, by its id: {"2": {"month_price": 3500, "capacity_limit": 0}}.
payAfter: seconds after which a payment that was asked for counts as paid, 15 by default; null for never.
quoteFor: seconds for which a price holds, 300 by default.
answerAfter: seconds after which support answers a ticket, 8 by default; null for never.
"""
import json
import os
import sys


class Switches:
    def __init__(self, path, memory):
        self._path = path
        self._memory = memory
        self._latest = "", {}

    def read(self):
        return self._read()[1]

    def _read(self):
        """The switches, after a stamp that differs whenever the file was written anew."""
        try:
            with open(self._path, encoding="utf-8") as file:
                state = os.fstat(file.fileno())
                stamp = f"{state.st_ino} {state.st_mtime_ns} {state.st_size}"
                if stamp != self._latest[0]:
                    self._latest = stamp, json.load(file)
        except FileNotFoundError:
            self._latest = "", {}
        except ValueError as fault:  # Perhaps half written: the former ones hold until it can be read.
            print(f"{self._path}: {fault}", file=sys.stderr)
        return self._latest

    def take_action(self, names):
        """The action under the first of the names that has one."""
        stamp, switches = self._read()
        answers = switches.get("answers", {})
        name = next((name for name in names if name in answers), None)
        action = answers.get(name)
        if isinstance(action, list):
            position = self._next_position(stamp, name)
            action = action[position] if position < len(action) else None
        return action or {}

    def _next_position(self, stamp, name):
        """Counted in the memory, since the file belongs to its writer. In a new file each list begins anew."""
        with self._memory as memory:
            if memory.get("used", {}).get("stamp") != stamp:
                memory["used"] = {"stamp": stamp, "entries": {}}
            entries = memory["used"]["entries"]
            entries[name] = entries.get(name, 0) + 1
            return entries[name] - 1


def merged(data, changes):
    """The data with the changes in it, at every depth."""
    if not isinstance(data, dict) or not isinstance(changes, dict):
        return changes
    return data | {key: merged(data.get(key), value) for key, value in changes.items()}

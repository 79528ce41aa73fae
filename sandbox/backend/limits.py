"""What may happen only a few times a minute: wrong passwords, wrong codes, registrations."""
import time

MOST = 5
PERIOD = 60


def is_reached(memory, name):
    return len(recent(memory, name)) >= MOST


def count(memory, name):
    memory.setdefault("counted", {})[name] = recent(memory, name) + [time.time()]


def recent(memory, name):
    return [moment for moment in memory.get("counted", {}).get(name, []) if time.time() - moment < PERIOD]

#!/usr/bin/python3
"""The operator's backend in small: main.py, with the directory of the run in TARSIL_SANDBOX.

It writes deployment.json there, prints "ready", and ends with the process that started it.
"""
import fcntl
import os
import signal
import time
from pathlib import Path

import account_api
import certificates
import chat
import configuration
import deployment
import edge
import ip_store
import sms_store
import store
import updates
import web
from backend import Backend
from ports import Port
from service import Routes


def ports(own, foreign):
    """Every port by the name that it has in deployment.json, with the letter of its host."""
    return [
        Port("configA", "a", configuration.routes),
        Port("configB", "b", configuration.routes),
        Port("apiA", "a", account_api.routes, refused_as="a"),
        Port("apiB", "b", account_api.routes, refused_as="b"),
        Port("secureA", "a", account_api.routes, own, refused_as="a"),
        Port("secureB", "b", account_api.routes, own, refused_as="b"),
        Port("untrusted", "untrusted", account_api.routes, foreign),
        Port("web", "web", web.routes),
        Port("edge", "edge", edge.routes, own),
        Port("edgeFast", "fast", edge.routes, own, address="127.0.0.2", beside="edge"),
        Port("store", "store", Routes(store.routes, ip_store.routes, sms_store.routes), own),
        Port("chat", "chat", chat.routes, own),
        Port("updateA", "a", updates.routes, own),
        Port("updateB", "b", updates.routes, own),
    ]


def is_only_one(directory):
    """A former backend of this directory may need a moment to end. One that stays serves a second program too."""
    lock = os.open(directory / "backend.lock", os.O_CREAT | os.O_RDWR, 0o600)
    for _ in range(20):
        try:
            fcntl.flock(lock, fcntl.LOCK_EX | fcntl.LOCK_NB)
            return True
        except BlockingIOError:
            time.sleep(0.05)
    return False


def main():
    starter = os.getppid()
    signal.signal(signal.SIGINT, signal.SIG_IGN)  # Ctrl-C is for the program, which may still need us while it ends.
    directory = Path(os.environ["TARSIL_SANDBOX"]).resolve()
    if not is_only_one(directory):
        return print("ready")
    backend = Backend(directory, ports(*certificates.make(directory)))
    deployment.write(backend)
    configuration.write_emergency_copy(backend)
    print("ready", flush=True)
    backend.serve(ended=lambda: os.getppid() != starter)


if __name__ == "__main__":
    main()

"""What the backend remembers over a restart: keys, ports, accounts, sessions, devices."""
import json
import os
import threading


class Memory(dict):
    """Changed only inside `with memory:`, which keeps others out and stores what changed."""

    def __init__(self, path):
        self._path = path
        self._lock = threading.RLock()
        self._stored = path.read_text(encoding="utf-8") if path.exists() else "{}"
        super().__init__(json.loads(self._stored))

    def __enter__(self):
        self._lock.acquire()
        return self

    def __exit__(self, *_):
        try:
            text = json.dumps(self, ensure_ascii=False, indent=1)
            if text != self._stored:
                beside = self._path.with_suffix(".new")
                beside.write_text(text, encoding="utf-8")
                os.replace(beside, self._path)
                self._stored = text
        finally:
            self._lock.release()

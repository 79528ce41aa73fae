"""Plays the program towards a proxy core: starts it in a sandbox of its own and calls it over the socket."""
import contextlib
import json
import os
import pathlib
import shutil
import socket
import struct
import subprocess
import tempfile

CORE = pathlib.Path(__file__).parents[2] / "sandbox/core/TarsilCore"
PATIENCE = 20


# What updateConfig takes.
UPDATE = {
    "tun": {"enable": False},
    "mixed-port": 0,
    "allow-lan": False,
    "find-process-mode": "always",
    "mode": "rule",
    "log-level": "info",
    "ipv6": False,
    "tcp-concurrent": True,
    "external-controller": "",
    "unified-delay": True,
    "geo-auto-update": False,
    "geo-update-interval": 24,
}


def node(name, **more):
    return {"name": name, "type": "ss", "server": "10.0.0.1", "port": 443, **more}


def group(name, kind, *members, **more):
    return {"name": name, "type": kind, "proxies": list(members), **more}


class PlayedProgram:
    def __init__(self):
        self.directory = pathlib.Path(tempfile.mkdtemp())
        self.home = self.directory / "home"
        self.home.mkdir()
        self.core = self.directory / "TarsilCore"
        self.core.symlink_to(CORE)
        self._server = socket.socket(socket.AF_UNIX)
        self._server.bind(str(self.directory / "socket"))
        self._server.listen()
        self._server.settimeout(PATIENCE)
        self.process = None

    def close(self):
        if self.process and self.process.returncode is None:
            self.process.kill()
            self.ended()
        self._server.close()
        shutil.rmtree(self.directory)

    def start(self):
        environment = {**os.environ, "TARSIL_SANDBOX": str(self.directory)}
        self.process = subprocess.Popen(
            [self.core, self.directory / "socket"], env=environment, stdout=subprocess.PIPE, stderr=subprocess.STDOUT
        )
        self._connection = self._server.accept()[0]
        self._connection.settimeout(PATIENCE)
        self._last_id = 0
        self._replies = {}
        self.events = []

    def start_with(self, document, **selected):
        """Starts a core that has taken over this document."""
        self.start()
        assert self.result("initClash", {"home-dir": str(self.home), "version": 14}) is True
        return self.set_up(document, **selected)

    def ended(self):
        """Waits for the end of the core; answers its exit code and what it printed."""
        printed = self.process.communicate(timeout=PATIENCE)[0].decode()
        self._connection.close()
        return self.process.returncode, printed

    def stop(self):
        self.process.terminate()
        return self.ended()

    def hang_up(self):
        self._connection.close()
        return self.ended()

    def send_bytes(self, data):
        self._connection.sendall(data)

    def send(self, method, arguments=None):
        self._last_id += 1
        message = json.dumps({"id": str(self._last_id), "method": method, "arguments": arguments}).encode()
        self.send_bytes(struct.pack("<I", len(message)) + message)
        return str(self._last_id)

    def _receive(self):
        (length,) = struct.unpack("<I", self._read(4))
        message = json.loads(self._read(length))
        if "method" in message:
            assert message.keys() == {"method", "arguments"} and message["method"] == "message", message
            self.events += message["arguments"]
        else:
            self._replies[message.pop("id")] = message
        return message

    def _read(self, length):
        data = b""
        while len(data) < length:
            part = self._connection.recv(length - len(data))
            assert part, "the core hung up"
            data += part
        return data

    def next_reply(self):
        """The id of the reply that comes next."""
        known = set(self._replies)
        while not (new := set(self._replies) - known):
            self._receive()
        return new.pop()

    def reply(self, request):
        while request not in self._replies:
            self._receive()
        return self._replies.pop(request)

    def result(self, method, arguments=None):
        reply = self.reply(self.send(method, arguments))
        assert "result" in reply, f"{method}: {reply}"
        return reply["result"]

    def error(self, method, arguments=None):
        reply = self.reply(self.send(method, arguments))
        assert "error" in reply, f"{method}: {reply}"
        return reply["error"]

    def event(self, kind, fits=lambda data: True):
        """The data of the first event of this kind, which is then forgotten."""
        while True:
            for event in self.events:
                if event["type"] == kind and fits(event["data"]):
                    self.events.remove(event)
                    return event["data"]
            self._receive()

    def set_up(self, document, **selected):
        (self.home / "config.yaml").write_text(document if isinstance(document, str) else json.dumps(document))
        return self.result("setupConfig", {"selected-map": selected, "test-url": "http://test.invalid/"})

    def switch(self, **switches):
        (self.directory / "core.json").write_text(json.dumps(switches))

    def lines(self, name):
        return [json.loads(line) for line in (self.directory / name).read_text().splitlines()]


def free_port():
    with contextlib.closing(socket.socket()) as probe:
        probe.bind(("127.0.0.1", 0))
        return probe.getsockname()[1]

"""What all services share: memory, switches, ports, accounts and the list of requests."""
import json
import select
import threading
import time

import keys
from accounts import Accounts
from memory import Memory
from switches import Switches

# Within this time a change of "refuse" counts, and the end of the program is noticed.
TICK = 0.05


class Backend:
    def __init__(self, directory, ports):
        self.directory = directory
        self.memory = Memory(directory / "backend-state.json")
        self.switches = Switches(directory / "backend.json", self.memory)
        self.accounts = Accounts(self.memory, self.switches)
        self.ports = {port.name: port for port in ports}
        with self.memory:
            self.keys = self.memory.setdefault("keys", keys.make())
            # The program stores addresses, so a second start keeps the numbers of the first.
            numbers = self.memory.setdefault("ports", {})
            for port in ports:
                port.bind(numbers.get(port.number_of, 0))
                numbers[port.name] = port.number
        self._open_ports()
        self._requests = open(directory / "backend-requests.jsonl", "a", encoding="utf-8")
        self._requests_lock = threading.Lock()

    def address(self, name):
        port = self.ports[name]
        return f"{'https' if port.certificate else 'http'}://127.0.0.1:{port.number}"

    def record(self, request):
        line = {"time": time.time(), "host": request.host, "method": request.method, "path": request.path,
                "query": request.query, "headers": request.headers, "body": request.readable_body()}
        with self._requests_lock:
            self._requests.write(json.dumps(line, ensure_ascii=False) + "\n")
            self._requests.flush()

    def _open_ports(self):
        refused = self.switches.read().get("refuse", [])
        for port in self.ports.values():
            port.follow(refused)

    def serve(self, ended):
        ports = self.ports.values()
        while not ended():
            self._open_ports()
            ready, _, _ = select.select([port.socket for port in ports if port.listens], [], [], TICK)
            for port in ports:
                if port.socket in ready:
                    port.accept(self)

"""A port of the backend. While it is refused it stays ours, so that nobody else gets its number."""
import socket
import threading

from conversation import Conversation, hang_up


class Port:
    def __init__(self, name, host, routes, certificate=None, refused_as=None, address="127.0.0.1", beside=None):
        self.name = name
        self.address = address
        self.number_of = beside or name  # The port whose number it has too, at another address.
        self.host = host
        self.routes = routes
        self.certificate = certificate
        self.listens = False
        self._names = {name, refused_as}
        self._connections = set()

    def bind(self, number):
        """Takes the given number if it is free, else any."""
        try:
            self.socket = bound_socket(self.address, number)
        except OSError:
            self.socket = bound_socket(self.address, 0)
        self.number = self.socket.getsockname()[1]

    def follow(self, refused):
        """Listens, unless "refuse" names this port or its host."""
        wanted = self._names.isdisjoint(refused)
        if wanted and not self.listens:
            self.socket.listen(128)
        elif self.listens and not wanted:
            self.socket.close()
            self.socket = bound_socket(self.address, self.number)
            for connection in list(self._connections):
                hang_up(connection)
        self.listens = wanted

    def accept(self, backend):
        connection, _ = self.socket.accept()
        connection.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
        threading.Thread(target=self._converse, args=(backend, connection), daemon=True).start()

    def _converse(self, backend, connection):
        try:
            if self.certificate:
                connection = self.certificate.wrap_socket(connection, server_side=True)
            self._connections.add(connection)
            Conversation(backend, self, connection)
        except OSError:
            pass  # The client went away, or didn't like our certificate.
        finally:
            self._connections.discard(connection)
            connection.close()


def bound_socket(address, number):
    result = socket.socket()
    result.setsockopt(socket.SOL_SOCKET, socket.SO_REUSEADDR, 1)
    result.bind((address, number))
    return result

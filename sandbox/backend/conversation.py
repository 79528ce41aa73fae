"""One connection: reads requests, lets backend.json have its way, and writes the replies."""
import socket
import time
from http.server import BaseHTTPRequestHandler

import gateway
from service import Reply, Request


class Conversation(BaseHTTPRequestHandler):
    protocol_version = "HTTP/1.1"
    wbufsize = -1  # Head and body leave together.

    def __init__(self, backend, port, connection):
        self._backend = backend
        self._port = port
        super().__init__(connection, None, None)  # Lasts as long as the connection.

    def _answer(self):
        body = self.rfile.read(int(self.headers.get("content-length", 0)))
        request = Request(self._port.host, self.command, self.path, self.headers, body)
        gateway.open_request(self._backend, request)
        self._backend.record(request)
        action = request.action = self._backend.switches.take_action(request.names())
        time.sleep(action.get("delay", 0) / 1000)
        if action.get("drop") == "before":
            return hang_up(self.connection)
        reply = self._reply(request)
        if action.get("drop") == "after":
            return hang_up(self.connection)
        self._send(reply, action.get("seconds", reply.seconds), action.get("cut"))

    do_GET = do_HEAD = do_POST = _answer

    def _reply(self, request):
        """A status or body of backend.json is the whole answer, and the request has no effect."""
        action = request.action
        if "status" in action or "body" in action and not request.exchange:
            return Reply(action.get("body", b""), action.get("status", 200))
        reply = self._port.routes.reply(self._backend, request)
        if "tamper" in action:
            reply.body[action["tamper"]] = spoiled(reply.body[action["tamper"]])
        return reply

    def _send(self, reply, seconds=0, cut=None):
        content = reply.content()
        self.send_response_only(reply.status)
        self.send_header("Date", self.date_time_string())
        if not isinstance(reply.body, (bytes, str)):
            self.send_header("Content-Type", "application/json")
        for name, value in reply.headers.items():
            self.send_header(name, value)
        if reply.status != 204:
            self.send_header("Content-Length", str(len(content)))
        self.end_headers()
        if self.command == "HEAD":
            return
        size = len(content) // 50 + 1
        content = content[:cut]
        if not seconds:
            self.wfile.write(content)
        for start in range(0, len(content), size) if seconds else ():
            time.sleep(seconds / 50)
            self.wfile.write(content[start : start + size])
            self.wfile.flush()
        if cut is not None:
            self.wfile.flush()
            hang_up(self.connection)

    def log_message(self, *_):
        pass  # The requests stand in their own file.


def hang_up(connection):
    """Without a word, not even the one that TLS has for it."""
    try:
        socket.socket.shutdown(connection, socket.SHUT_RDWR)
    except OSError:
        pass  # It was closed already.


def spoiled(value):
    """Still of the same kind and length, so that only the seal can tell."""
    if isinstance(value, str):
        return ("B" if value.startswith("A") else "A") + value[1:]
    return value + 1

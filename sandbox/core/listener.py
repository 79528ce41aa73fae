"""The mixed port: takes connections, asks where each may go, and carries its bytes."""
import asyncio
import errno

from handshake import Refused, closing_head, read_wish
from switches import Latencies, real_address

CHUNK = 256 * 1024
REASONS = {
    errno.EADDRINUSE: "address_in_use",
    errno.EACCES: "access_denied",
    errno.EADDRNOTAVAIL: "address_not_available",
}


class ListenerFailure(Exception):
    def __init__(self, message, **details):
        super().__init__(message)
        self.details = details


class Listener:
    """`route` gets host, port and the client's address, and answers the way taken, the node first."""

    def __init__(self, route, traffic, log):
        self._route = route
        self._traffic = traffic
        self._log = log
        self._server = None
        self._address = None  # host and port
        self._connections = set()

    async def listen(self, address):
        """Moves to another address, or stays at the old one if that fails. Connections go on. None closes the port."""
        former = self._address
        if address == former:
            return
        self._close()
        try:
            await self._open(address)
        except ListenerFailure:
            await self._open(former)
            raise

    async def _open(self, address):
        if address:
            try:
                self._server = await asyncio.start_server(self._serve, *address, limit=CHUNK)
            except (OSError, OverflowError) as error:
                code = getattr(error, "errno", errno.EINVAL)
                raise ListenerFailure(
                    f"Port {address[1]} can't be opened: {error}",
                    listener="mixed",
                    reason=REASONS.get(code, "invalid_bind_address"),
                    os_error_code=code,
                    port=address[1],
                ) from error
        self._address = address

    def _close(self):
        if self._server:
            self._server.close()
        self._server = self._address = None

    def close_connections(self):
        for connection in self._connections:
            connection.cancel()

    async def _serve(self, reader, writer):
        connection = asyncio.current_task()
        self._connections.add(connection)
        try:
            wish = await read_wish(reader, writer)
            way = self._route(wish.host, wish.port, writer.get_extra_info("peername"))
            if not way[0].startswith("REJECT"):
                await self._carry(wish, reader, writer, way)
        except Refused as refusal:
            writer.write(refusal.args[0])
        except (OSError, EOFError, ValueError, asyncio.LimitOverrunError):
            pass  # one of both sides went away, or the client speaks neither HTTP nor SOCKS5
        except asyncio.CancelledError:
            writer.transport.abort()
        finally:
            self._connections.discard(connection)
            writer.close()

    async def _carry(self, wish, reader, writer, way):
        direct = way[0] == "DIRECT"
        latencies = Latencies()
        if any(latencies[name] < 0 for name in way):
            writer.write(wish.denied)
            return
        try:
            from_target, to_target = await asyncio.open_connection(*real_address(wish.host, wish.port), limit=CHUNK)
        except OSError as error:
            self._log("warning", f"{wish.host}:{wish.port} can't be reached: {error}")
            writer.write(wish.denied)
            return

        async def copy(source, sink, way):
            while data := await source.read(CHUNK):
                self._traffic.add(way, len(data), direct)
                sink.write(data)
                await sink.drain()

        async def upload():
            try:
                await copy(reader, to_target, "up")
                to_target.write_eof()
            except OSError:
                to_target.close()

        writer.write(wish.granted)
        to_target.write(wish.opening)
        self._traffic.add("up", len(wish.opening), direct)
        uploading = asyncio.create_task(upload())
        try:
            if wish.is_plain_http:
                await self._pass_head(from_target, writer, direct)
            await copy(from_target, writer, "down")
        finally:
            uploading.cancel()
            to_target.close()

    async def _pass_head(self, source, sink, direct):
        while True:
            head = await source.readuntil(b"\r\n\r\n")
            self._traffic.add("down", len(head), direct)
            if not head.startswith(b"HTTP/1.1 1"):
                sink.write(closing_head(head))
                return
            sink.write(head)  # an interim answer

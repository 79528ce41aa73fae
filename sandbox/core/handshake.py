"""How a program tells a proxy where it wants to go: by HTTP, with CONNECT or an absolute address, or by SOCKS5."""
import ipaddress
import urllib.parse
from dataclasses import dataclass

HOP_BY_HOP = {b"connection", b"proxy-connection", b"keep-alive", b"proxy-authorization"}


class Refused(Exception):
    """The request can't be served; carries the bytes that say so."""


@dataclass
class Wish:
    host: str
    port: int
    granted: bytes  # what the client hears once the target is reached
    denied: bytes  # and if it can't be
    opening: bytes = b""  # what the target is sent first
    is_plain_http: bool = False  # then the answer must say that the connection ends with it


async def read_wish(reader, writer):
    first = await reader.readexactly(1)
    return await (_read_socks(reader, writer) if first == b"\x05" else _read_http(first, reader))


def _refusal(status):
    return f"HTTP/1.1 {status}\r\nContent-Length: 0\r\nConnection: close\r\n\r\n".encode()


async def _read_http(first, reader):
    head = first + await reader.readuntil(b"\r\n\r\n")
    method, target, version = head.split(b"\r\n")[0].decode("latin-1").split(" ")
    url = urllib.parse.urlsplit(f"connect://{target}" if method == "CONNECT" else target)
    if url.scheme not in ("connect", "http") or not url.hostname:
        raise Refused(_refusal("400 Bad Request"))
    failure = _refusal("502 Bad Gateway")
    if method == "CONNECT":
        return Wish(url.hostname, url.port or 443, b"HTTP/1.1 200 Connection established\r\n\r\n", failure)
    path = target.split("//", 1)[1].removeprefix(url.netloc)
    first_line = f"{method} {path if path.startswith('/') else '/' + path} {version}"
    opening = closing_head(head, first_line.encode("latin-1"))
    return Wish(url.hostname, url.port or 80, b"", failure, opening, is_plain_http=True)


def closing_head(head, first_line=None):
    """A head of HTTP that announces the end of the connection, so that the next request gets a way of its own."""
    old_first, *lines = head.removesuffix(b"\r\n\r\n").split(b"\r\n")
    kept = [line for line in lines if line.split(b":")[0].lower() not in HOP_BY_HOP]
    return b"\r\n".join([first_line or old_first, *kept, b"Connection: close", b"", b""])


async def _read_socks(reader, writer):
    methods = await reader.readexactly((await reader.readexactly(1))[0])
    if 0 not in methods:
        raise Refused(b"\x05\xff")
    writer.write(b"\x05\x00")
    _, command, _, kind = await reader.readexactly(4)
    if kind == 3:
        host = (await reader.readexactly((await reader.readexactly(1))[0])).decode("idna")
    else:
        host = str(ipaddress.ip_address(await reader.readexactly(4 if kind == 1 else 16)))
    port = int.from_bytes(await reader.readexactly(2), "big")

    def answer(code):
        return bytes([5, code, 0, 1, 0, 0, 0, 0, 0, 0])

    if command != 1:
        raise Refused(answer(7))
    return Wish(host, port, granted=answer(0), denied=answer(4))

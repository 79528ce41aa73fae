"""The socket to the program: each message is its length, 32 bits in little-endian order, and a JSON object in UTF-8."""
import asyncio
import json
import struct

from journal import to_json

LONGEST = 64 * 1024 * 1024


class BrokenLink(Exception):
    """The program sent something that is no message."""


class Link:
    def __init__(self, reader, writer):
        self._reader = reader
        self._writer = writer

    async def receive(self):
        """The next message, or None when the program has closed the socket."""
        try:
            (length,) = struct.unpack("<I", await self._reader.readexactly(4))
            if not 0 < length <= LONGEST:
                raise BrokenLink(f"a message of {length} bytes")
            text = await self._reader.readexactly(length)
        except (asyncio.IncompleteReadError, ConnectionError):
            return None
        try:
            message = json.loads(text.decode())
        except ValueError as error:
            raise BrokenLink(f"a message that is no JSON: {error}") from error
        if not isinstance(message, dict) or message.keys() != {"id", "method", "arguments"}:
            raise BrokenLink(f"a message that is no call: {text[:200]}")
        return message

    def send(self, text):
        message = text.encode()
        self._writer.write(struct.pack("<I", len(message)) + message)

    def send_event(self, kind, data):
        self.send_event_text(to_json({"type": kind, "data": data}))

    def send_event_text(self, event):
        self.send(f'{{"method":"message","arguments":[{event}]}}')

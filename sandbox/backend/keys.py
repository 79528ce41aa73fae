"""Keys, and the one form in which keys and other bytes are written: base64url without "="."""
import base64
import binascii
import os
import re

from cryptography.hazmat.primitives.asymmetric.ed25519 import Ed25519PrivateKey
from cryptography.hazmat.primitives.asymmetric.x25519 import X25519PrivateKey
from cryptography.hazmat.primitives.serialization import Encoding, PublicFormat


def make():
    names = "content", "configSigning", "gatewayEncryption", "gatewaySigning"
    return {name: to_text(os.urandom(32)) for name in names}


def to_text(data):
    return base64.urlsafe_b64encode(data).rstrip(b"=").decode()


def from_text(text):
    """Takes exactly what `to_text` writes; anything else is a ValueError."""
    if not isinstance(text, str) or not re.fullmatch(r"[A-Za-z0-9_-]+", text):
        raise ValueError("not base64url")
    try:
        data = base64.urlsafe_b64decode(text + "=" * (-len(text) % 4))
    except binascii.Error as fault:
        raise ValueError("not base64url") from fault
    if to_text(data) != text:
        raise ValueError("base64url with stray bits")
    return data


def signing_key(text):
    return Ed25519PrivateKey.from_private_bytes(from_text(text))


def encryption_key(text):
    return X25519PrivateKey.from_private_bytes(from_text(text))


def public_bytes(key):
    return key.public_key().public_bytes(Encoding.Raw, PublicFormat.Raw)

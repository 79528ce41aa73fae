"""The gateway's sealed and signed messages: opens what a device sends, seals what it gets back."""
import hashlib
import json
import os

from cryptography.exceptions import InvalidSignature, InvalidTag
from cryptography.hazmat.primitives.asymmetric.ed25519 import Ed25519PublicKey
from cryptography.hazmat.primitives.asymmetric.x25519 import X25519PublicKey
from cryptography.hazmat.primitives.ciphers.aead import AESGCM
from cryptography.hazmat.primitives.hashes import SHA256
from cryptography.hazmat.primitives.kdf.hkdf import HKDF

import keys

LABEL = "tarsil-subscription-v2"
KEY_ID = "sandbox-1"


class Exchange:
    """A request that could be opened, with what its answer needs. Anything else is a ValueError."""

    def __init__(self, envelope, encryption_key):
        if not isinstance(envelope, dict) or envelope.get("v") != 1 or envelope.get("kid") != KEY_ID:
            raise ValueError("no envelope for this gateway")
        self._request_id = str(envelope.get("request_id"))
        client_key = X25519PublicKey.from_public_bytes(keys.from_text(envelope.get("epk")))
        self._secret = encryption_key.exchange(client_key)
        head = self._head() | {"epk": envelope["epk"]}
        sealed = keys.from_text(envelope.get("ciphertext")) + keys.from_text(envelope.get("tag"))
        cipher = AESGCM(derive_key(self._secret, "request", self._request_id))
        try:
            self.body = json.loads(cipher.decrypt(keys.from_text(envelope.get("nonce")), sealed, canonical(head)))
        except InvalidTag as fault:
            raise ValueError("spoiled on its way") from fault
        if not isinstance(self.body, dict):
            raise ValueError("no request")

    def seal(self, payload, signing_key):
        nonce = os.urandom(12)
        cipher = AESGCM(derive_key(self._secret, "response", self._request_id))
        sealed = cipher.encrypt(nonce, canonical(payload), canonical(self._head()))
        envelope = self._head() | {"nonce": keys.to_text(nonce), "ciphertext": keys.to_text(sealed[:-16]),
                                   "tag": keys.to_text(sealed[-16:])}
        return envelope | {"signature": keys.to_text(signing_key.sign(canonical(envelope)))}

    def _head(self):
        return {"v": 1, "kid": KEY_ID, "request_id": self._request_id}


def derive_key(secret, direction, request_id):
    salt = hashlib.sha256(f"{LABEL}|{KEY_ID}".encode()).digest()
    return HKDF(SHA256(), 32, salt, f"{LABEL}/{direction}|{request_id}".encode()).derive(secret)


def canonical(value):
    """The one way to write a value that is signed or sealed: keys in the order of their UTF-16 units, no blanks."""
    return json.dumps(in_order(value), ensure_ascii=False, separators=(",", ":")).encode()


def in_order(value):
    if isinstance(value, dict):
        return {key: in_order(value[key]) for key in sorted(value, key=lambda key: key.encode("utf-16-be"))}
    return [in_order(item) for item in value] if isinstance(value, list) else value


def is_signed_by(body, public_key):
    """Whether the body's signature covers all else in it."""
    signed = {name: value for name, value in body.items() if name != "signature"}
    try:
        key = Ed25519PublicKey.from_public_bytes(keys.from_text(public_key))
        key.verify(keys.from_text(body.get("signature")), canonical(signed))
        return True
    except (ValueError, InvalidSignature):
        return False

"""Documents that the program believes: signed, sealed, and of the same form for every use."""
import hashlib
import json
import os

from cryptography.hazmat.primitives.ciphers.aead import AESGCM

import keys


def seal(document, backend_keys):
    signing = keys.signing_key(backend_keys["configSigning"])
    head = {"format": "tarsil-config", "version": 1, "alg": "A256GCM", "sig": "Ed25519",
            "kid": hashlib.sha256(keys.public_bytes(signing)).hexdigest()[:16]}
    nonce = os.urandom(12)
    plain = json.dumps(document, ensure_ascii=False).encode()
    sealed = AESGCM(keys.from_text(backend_keys["content"])).encrypt(nonce, plain, lines(head))
    envelope = head | {"nonce": keys.to_text(nonce), "ciphertext": keys.to_text(sealed[:-16]),
                       "tag": keys.to_text(sealed[-16:])}
    return envelope | {"signature": keys.to_text(signing.sign(lines(envelope)))}


def lines(members):
    return "\n".join(map(str, members.values())).encode()

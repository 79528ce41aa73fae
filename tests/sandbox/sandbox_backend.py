"""Starts a backend for a test and talks to it as the program would, with nothing taken from the backend's own code."""
import hashlib
import http.client
import json
import os
import re
import socket
import ssl
import subprocess
import tempfile
import time
import unittest
import uuid
from base64 import urlsafe_b64decode, urlsafe_b64encode
from pathlib import Path
from urllib.parse import urlsplit

from cryptography.hazmat.primitives.asymmetric.ed25519 import Ed25519PrivateKey, Ed25519PublicKey
from cryptography.hazmat.primitives.asymmetric.x25519 import X25519PrivateKey, X25519PublicKey
from cryptography.hazmat.primitives.ciphers.aead import AESGCM
from cryptography.hazmat.primitives.hashes import SHA256
from cryptography.hazmat.primitives.kdf.hkdf import HKDF
from cryptography.hazmat.primitives.serialization import Encoding, PublicFormat

SANDBOX = Path(__file__).parents[2] / "sandbox"
PATIENCE = 10

SECURE = {"email": "secure@tarsil.test", "password": "tarsil-sandbox"}
CLASSIC = {"email": "classic@tarsil.test", "password": "tarsil-sandbox"}
LOGIN = "/api/v1/passport/auth/login"


def wait_until(happened):
    end = time.monotonic() + PATIENCE
    while not happened():
        if time.monotonic() > end:
            raise TimeoutError(happened)
        time.sleep(0.01)


def is_open(port):
    with socket.socket() as probe:
        return probe.connect_ex(("127.0.0.1", port)) == 0


class SandboxBackend:
    def __init__(self):
        self._folder = tempfile.TemporaryDirectory()
        self.directory = Path(self._folder.name)
        self.start()

    def start(self):
        self._process = self.run()
        assert self._process.stdout.readline() == b"ready\n"
        self.deployment = self._read_deployment()["backend"]

    def run(self):
        environment = os.environ | {"TARSIL_SANDBOX": str(self.directory)}
        return subprocess.Popen([SANDBOX / "backend/main.py"], stdout=subprocess.PIPE, env=environment)

    def stop(self):
        self._process.kill()
        self._process.wait()
        self._process.stdout.close()

    def close(self):
        self.stop()
        self._folder.cleanup()

    def _read_deployment(self):
        text = (self.directory / "deployment.json").read_text()
        return json.loads(re.sub("  // .*", "", text))

    def switch(self, **switches):
        beside = self.directory / "backend.new"
        beside.write_text(json.dumps(switches))
        beside.rename(self.directory / "backend.json")

    def requests(self):
        return [json.loads(line) for line in (self.directory / "backend-requests.jsonl").read_text().splitlines()]

    def ask(self, address, form=None, body=None, **headers):
        """Status and body of the answer, the body decoded if it is JSON."""
        parts = urlsplit(address)
        if parts.scheme == "https":
            trust = ssl.create_default_context(cafile=self.directory / "authority.pem")
            connection = http.client.HTTPSConnection(parts.netloc, context=trust, timeout=PATIENCE)
        else:
            connection = http.client.HTTPConnection(parts.netloc, timeout=PATIENCE)
        if form:
            fields = "".join(f'--X\r\nContent-Disposition: form-data; name="{name}"\r\n\r\n{value}\r\n'
                             for name, value in form.items())
            body = (fields + "--X--\r\n").encode()
            headers["Content-Type"] = "multipart/form-data; boundary=X"
        try:
            connection.request("POST" if body else "GET", parts._replace(scheme="", netloc="").geturl(), body, headers)
            answer = connection.getresponse()
            content = answer.read().decode()
        finally:
            connection.close()
        try:
            return answer.status, json.loads(content)
        except ValueError:
            return answer.status, content

    def configuration(self, source=0):
        return self.open(self.ask(self.deployment["configSources"][source])[1])

    def open(self, envelope):
        """The document in an envelope, which must be signed and sealed with the keys of deployment.json."""
        key = from_text(self.deployment["verificationKey"])
        assert envelope["kid"] == hashlib.sha256(key).hexdigest()[:16]
        values = [str(envelope[name]) for name in
                  ("format", "version", "alg", "sig", "kid", "nonce", "ciphertext", "tag")]
        Ed25519PublicKey.from_public_bytes(key).verify(from_text(envelope["signature"]), "\n".join(values).encode())
        cipher = AESGCM(from_text(self.deployment["contentKey"]))
        sealed = from_text(envelope["ciphertext"]) + from_text(envelope["tag"])
        return json.loads(cipher.decrypt(from_text(envelope["nonce"]), sealed, "\n".join(values[:5]).encode()))


class BackendTest(unittest.TestCase):
    def setUp(self):
        self.backend = SandboxBackend()
        self.addCleanup(self.backend.close)
        self.hosts = self.backend.configuration()["hosts"]

    def sign_in(self, account=CLASSIC, host=0):
        return self.backend.ask(self.hosts[host] + LOGIN, form=account)[1]["data"]

    def is_open(self, host):
        return is_open(urlsplit(self.hosts[host]).port)


class Device:
    """A device of the gateway, with a key of its own."""

    def __init__(self, backend):
        self._backend = backend
        self._key = Ed25519PrivateKey.generate()
        self.id = None
        self.key_text = to_text(self._key.public_key().public_bytes(Encoding.Raw, PublicFormat.Raw))

    def call(self, operation, host=0, key=None, **members):
        """`data` of the answer, or the code of a refusal."""
        body = {"op": operation, "timestamp": int(time.time()), "nonce": to_text(os.urandom(18))}
        if self.id:
            body["device_id"] = self.id
        body |= members
        body["signature"] = to_text((key or self._key).sign(canonical(body)))
        payload = self._exchange(body, self._backend.configuration(), host)
        return payload["data"] if payload["status"] == 1 else payload["error"]

    def _exchange(self, body, configuration, host):
        settings = configuration["subscriptionV2"]
        one_time = X25519PrivateKey.generate()
        secret = one_time.exchange(X25519PublicKey.from_public_bytes(from_text(settings["serverEncryptionPublicKey"])))
        head = {"v": 1, "kid": settings["keyId"], "request_id": uuid.uuid4().hex}
        epk = to_text(one_time.public_key().public_bytes(Encoding.Raw, PublicFormat.Raw))
        label = self._backend.deployment["gatewayLabel"]
        nonce = os.urandom(12)
        sealed = AESGCM(derive_key(secret, label, head, "request")).encrypt(
            nonce, canonical(body), canonical(head | {"epk": epk}))
        envelope = head | {"epk": epk, "nonce": to_text(nonce), "ciphertext": to_text(sealed[:-16]),
                           "tag": to_text(sealed[-16:])}
        address = configuration["hosts"][host] + settings["gatewayPath"]
        status, answer = self._backend.ask(address, body=json.dumps(envelope))
        if status != 200:
            raise ConnectionError(status)

        signature = from_text(answer.pop("signature"))
        Ed25519PublicKey.from_public_bytes(from_text(settings["serverSigningPublicKey"])).verify(
            signature, canonical(answer))
        assert head.items() <= answer.items()
        return json.loads(AESGCM(derive_key(secret, label, head, "response")).decrypt(
            from_text(answer["nonce"]), from_text(answer["ciphertext"]) + from_text(answer["tag"]), canonical(head)))


def derive_key(secret, label, head, direction):
    salt = hashlib.sha256(f"{label}|{head['kid']}".encode()).digest()
    return HKDF(SHA256(), 32, salt, f"{label}/{direction}|{head['request_id']}".encode()).derive(secret)


def canonical(value):
    return json.dumps(value, sort_keys=True, ensure_ascii=False, separators=(",", ":")).encode()


def to_text(data):
    return urlsafe_b64encode(data).decode().rstrip("=")


def from_text(text):
    return urlsafe_b64decode(text + "=" * (-len(text) % 4))

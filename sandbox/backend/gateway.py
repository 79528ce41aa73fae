"""The secure gateway: sealed requests of devices that are known by their signature."""
import json
import secrets
import time

import gateway_protocol as protocol
import keys
import sign_in
import subscription
from service import Refusal, Reply

PATH = "/api/v2/subscription/gateway"
CLOCK_TOLERANCE = 300
DEVICE_LIFETIME = 90 * 24 * 60 * 60

operations = {}
seen_nonces = {}


class Rejection(Exception):
    """The argument is the code that the device gets."""


def public_settings(backend_keys):
    encryption = keys.encryption_key(backend_keys["gatewayEncryption"])
    signing = keys.signing_key(backend_keys["gatewaySigning"])
    return {"enabled": True, "gatewayPath": PATH, "keyId": protocol.KEY_ID,
            "serverEncryptionPublicKey": keys.to_text(keys.public_bytes(encryption)),
            "serverSigningPublicKey": keys.to_text(keys.public_bytes(signing))}


def open_request(backend, request):
    """Before anything else, since the list of requests and backend.json go by what is inside."""
    if request.path == PATH:
        try:
            encryption = keys.encryption_key(backend.keys["gatewayEncryption"])
            request.exchange = protocol.Exchange(json.loads(request.body), encryption)
        except ValueError:
            pass  # Whoever sent this can't open a sealed answer: `answer` refuses it plainly.


def answer(backend, request):
    if not request.exchange:
        raise Refusal(400, "No envelope for this gateway")
    payload = request.action["body"] if "body" in request.action else outcome(backend, request)
    return Reply(request.exchange.seal(payload, keys.signing_key(backend.keys["gatewaySigning"])))


def outcome(backend, request):
    if "error" in request.action:
        return {"status": 0, "error": request.action["error"]}
    try:
        return {"status": 1, "data": perform(backend, request.exchange.body)}
    except Rejection as rejection:
        return {"status": 0, "error": str(rejection)}


def perform(backend, body):
    if body.get("op") not in operations:
        raise Rejection("unknown_operation")
    operation, brings_key = operations[body["op"]]
    device = {"key": body.get("device_public_key")} if brings_key else known_device(backend, body)
    if not protocol.is_signed_by(body, device["key"]):
        raise Rejection("invalid_device_signature")
    check_freshness(body)
    return operation(backend, body, device)


def known_device(backend, body):
    device = backend.memory.get("devices", {}).get(body.get("device_id"))
    if not device or device["expires_at"] < time.time():
        raise Rejection("device_not_registered")
    return device


def check_freshness(body):
    now = time.time()
    if not isinstance(body.get("timestamp"), int) or abs(now - body["timestamp"]) > CLOCK_TOLERANCE:
        raise Rejection("request_expired")
    for nonce in [nonce for nonce, seen in seen_nonces.items() if now - seen > 2 * CLOCK_TOLERANCE]:
        del seen_nonces[nonce]
    if body.get("nonce") in seen_nonces:
        raise Rejection("replayed_request")
    seen_nonces[body.get("nonce")] = now


def operation(name, brings_key=False):
    """An operation (backend, body, device) → data. One that brings its key needs no registered device."""

    def keep(function):
        operations[name] = function, brings_key
        return function

    return keep


def require_admission(account):
    if not account["secure"]:
        raise Rejection("not_in_gray_allowlist")


def register(backend, account, key):
    """A device that comes back with its key keeps its id, and its place among the few that an account may have."""
    devices = backend.memory.setdefault("devices", {})
    of_account = {device_id: device["key"] for device_id, device in devices.items()
                  if device["email"] == account["email"] and device["expires_at"] > time.time()}
    device_id = next((device_id for device_id, known in of_account.items() if known == key), None)
    if not device_id and len(of_account) >= account["device_limit"]:
        raise Rejection("device_limit_reached")
    device_id = device_id or secrets.token_hex(12)
    devices[device_id] = {"email": account["email"], "key": key, "expires_at": int(time.time()) + DEVICE_LIFETIME}
    return device_id, devices[device_id]["expires_at"]


@operation("login_device", brings_key=True)
def login_device(backend, body, device):
    account = backend.accounts.find(str(body.get("email")))
    if account:
        require_admission(account)  # Whoever isn't admitted shows his password at the plain sign-in.
    reason = sign_in.reason_against(backend, account, body.get("password"))
    if reason:
        raise Rejection(reason)
    device_id, expires_at = register(backend, account, device["key"])
    return backend.accounts.open_session(account) | {
        "device_id": device_id, "device_expires_at": expires_at, "is_admin": False,
        "subscription": subscription.summary(backend, account)}


@operation("register_device", brings_key=True)
def register_device(backend, body, device):
    account = backend.accounts.find_by("token", body.get("user_token"))
    if not account:
        raise Rejection("invalid_token")
    require_admission(account)
    device_id, expires_at = register(backend, account, device["key"])
    return {"device_id": device_id, "expires_at": expires_at}


@operation("issue_ticket")
def issue_ticket(backend, body, device):
    require_admission(backend.accounts.find(device["email"]))
    device["ticket"] = secrets.token_urlsafe(24)
    return {"ticket": device["ticket"]}


@operation("redeem_ticket")
def redeem_ticket(backend, body, device):
    if not body.get("ticket") or device.pop("ticket", None) != body["ticket"]:
        raise Rejection("invalid_ticket")
    return {"content_encoding": "base64url", "profile": keys.to_text(subscription.document(backend).encode())}


@operation("get_summary")
def get_summary(backend, body, device):
    return subscription.summary(backend, backend.accounts.find(device["email"]))


@operation("get_nodes")
def get_nodes(backend, body, device):
    return {"nodes": subscription.NODES}


@operation("revoke_device")
def revoke_device(backend, body, device):
    del backend.memory["devices"][body["device_id"]]
    return {}

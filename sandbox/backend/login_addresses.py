"""From where an account signed in, and which of these addresses may do so no more."""
import time

from accounts import DAY, signed_in
from service import Refusal, Routes, success

routes = Routes()

# Nobody else reaches this backend. The pages of web.py tell the same address.
OWN_ADDRESS = "203.0.113.20"


def addresses(backend, account):
    return backend.memory.setdefault("login_addresses", {}).setdefault(account["email"], first_addresses())


def first_addresses():
    now = int(time.time())
    return [
        new_address(1, "203.0.113.24", "Shanghai", now - 90 * DAY, now - DAY, 41),
        new_address(2, "2001:db8:7a1::1f", "Hangzhou", now - 40 * DAY, now - 3 * DAY, 12),
        new_address(3, "198.51.100.7", "Frankfurt", now - 20 * DAY, now - 20 * DAY, 1, "This wasn't me"),
        new_address(4, "192.0.2.81", None, now - 200 * DAY, now - 150 * DAY, 3),
    ]


def new_address(number, ip, location, first, last, logins, reason_to_block=None):
    return {"id": number, "ip": ip, "ip_version": 6 if ":" in ip else 4, "client_type": "desktop",
            "client_name": "Tarsil for Mac", "location": location, "user_agent": None, "first_login_at": first,
            "last_login_at": last, "login_count": logins, "is_blocked": bool(reason_to_block),
            "reason": reason_to_block}


def find(backend, account, ip):
    return next((address for address in addresses(backend, account) if address["ip"] == ip), None)


def is_blocked(backend, account):
    own = find(backend, account, OWN_ADDRESS)
    return bool(own and own["is_blocked"])


def count_login(backend, account):
    now = int(time.time())
    own = find(backend, account, OWN_ADDRESS)
    if not own:
        known = addresses(backend, account)
        own = new_address(len(known) + 1, OWN_ADDRESS, "This computer", now, now, 0)
        known.append(own)
    own["last_login_at"] = now
    own["login_count"] += 1


@routes.at("GET", "/api/v2/user/login-ip/fetch")
def fetch(backend, request):
    items = addresses(backend, signed_in(backend, request))
    return success({
        "items": sorted(items, key=lambda address: -address["last_login_at"]),
        "summary": {"unique_ip_count": len(items), "blocked_ip_count": sum(item["is_blocked"] for item in items),
                    "total_login_count": sum(item["login_count"] for item in items)},
    })


@routes.at("POST", "/api/v2/user/login-ip/block")
def block(backend, request):
    form = request.form()
    return change(backend, request, form.get("ip"), is_blocked=True, reason=form.get("reason"))


@routes.at("POST", "/api/v2/user/login-ip/unblock")
def unblock(backend, request):
    return change(backend, request, request.json().get("ip"), is_blocked=False, reason=None)


def change(backend, request, ip, **members):
    address = find(backend, signed_in(backend, request), ip)
    if not address:
        raise Refusal(400, "Nobody signed in from this address", "没有该 IP 的登录记录")
    address.update(members)
    return success(True)

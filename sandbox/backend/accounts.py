"""The accounts to sign in with, and who is signed in."""
import secrets
import time
import uuid

from service import Refusal
from switches import merged

PASSWORD = "tarsil-sandbox"
DAY = 24 * 60 * 60
GIGABYTE = 1 << 30
NO_PLAN = {"plan_id": None, "plan": None, "transfer_enable": 0, "expired_at": 0}

# What an account has beside the members of its subscription. "secure" admits it to the gateway.
OWN_MEMBERS = {"password", "secure", "balance", "subscription_key"}


class Accounts:
    def __init__(self, memory, switches):
        self._memory = memory
        self._switches = switches
        with memory:
            memory.setdefault("accounts", {account["email"]: account for account in first_accounts()})
            memory.setdefault("sessions", {})

    def add(self, account):
        self._memory["accounts"][account["email"]] = account

    def change_password(self, email, password):
        self._memory["accounts"][email]["password"] = password

    def find(self, email):
        account = self._memory["accounts"].get(email.strip().lower())
        return account and merged(account, self._switches.read().get("accounts", {}).get(account["email"], {}))

    def find_by(self, member, value):
        """For members that tell an account from all others: "token" and "subscription_key"."""
        accounts = map(self.find, self._memory["accounts"])
        return next((account for account in accounts if account[member] == value), None)

    def open_session(self, account):
        """What a sign-in answers. Each further request carries "auth_data" as its Authorization."""
        authorization = secrets.token_urlsafe(48)
        self._memory["sessions"][authorization] = account["email"]
        return {"token": account["token"], "auth_data": authorization, "is_admin": 0}

    def signed_in(self, authorization):
        return self.find(self._memory["sessions"].get(authorization, ""))


def signed_in(backend, request):
    account = backend.accounts.signed_in(request.headers.get("authorization", ""))
    if not account:
        raise Refusal(401, "Your session has ended. Please log in again", "登录已失效，请重新登录")
    return account


def first_accounts():
    now = int(time.time())
    return [
        new_account("secure@tarsil.test", secure=True),
        new_account("classic@tarsil.test"),
        new_account("expired@tarsil.test", expired_at=now - 3 * DAY),
        new_account("noplan@tarsil.test", **NO_PLAN),
        new_account("news@tarsil.test"),
    ]


def new_account(email, **members):
    now = int(time.time())
    return {
        "email": email,
        "password": PASSWORD,
        "secure": False,
        "balance": 4000,
        "subscription_key": secrets.token_hex(16),
        "token": secrets.token_hex(16),
        "uuid": str(uuid.uuid4()),
        "plan_id": 1,
        "plan": {"id": 1, "name": "Basic", "transfer_enable": 100 * GIGABYTE},
        "u": 2 * GIGABYTE,
        "d": 21 * GIGABYTE,
        "transfer_enable": 100 * GIGABYTE,
        "expired_at": now + 365 * DAY,
        "device_limit": 3,
        "speed_limit": None,
        "next_reset_at": now + 12 * DAY,
        "reset_day": 12,
    } | members

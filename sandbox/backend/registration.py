"""New accounts and forgotten passwords, both with a code that comes by e-mail: a line in mails.jsonl."""
import json
import secrets
import time

import limits
from accounts import NO_PLAN, new_account
from service import Refusal, Routes, success

routes = Routes()

PAUSE_BETWEEN_CODES = 60


def rules(backend):
    return {"is_email_verify": 1, "is_invite_force": 0, "stop_register": 0,
            "email_whitelist_suffix": ["tarsil.test"]} | backend.switches.read().get("registration", {})


@routes.at("GET", "/api/v1/guest/comm/config")
def configuration(backend, request):
    return success(rules(backend))


@routes.at("POST", "/api/v2/passport/comm/sendEmailVerify")
def send_code(backend, request):
    form = request.form()
    email = address_in(form)
    known = bool(backend.accounts.find(email))
    if form.get("isForgetPassword") == "true" and not known:
        raise unknown()
    if form.get("isForgetPassword") != "true" and known:
        raise taken()
    codes = backend.memory.setdefault("codes", {})
    if email in codes and time.time() - codes[email]["time"] < PAUSE_BETWEEN_CODES:
        raise Refusal(429, "A code was sent just now. Try again in a minute", "验证码已发送，请稍后再试")
    codes[email] = {"time": time.time(), "code": mail_code(backend, email)}
    return success(True)


def mail_code(backend, email):
    """Sends a new code, and tells which."""
    code = f"{secrets.randbelow(10**6):06}"
    with open(backend.directory / "mails.jsonl", "a", encoding="utf-8") as mails:
        mails.write(json.dumps({"time": time.time(), "email": email, "code": code}) + "\n")
    return code


@routes.at("POST", "/api/v1/passport/auth/forget")
def recover(backend, request):
    form = request.form()
    email = address_in(form)
    if not backend.accounts.find(email):
        raise unknown()
    use_code(backend, email, form)
    backend.accounts.change_password(email, form.get("password"))
    return success(True)


@routes.at("POST", "/api/v1/passport/auth/register")
def register(backend, request):
    form = request.form()
    email = address_in(form)
    current = rules(backend)
    if limits.is_reached(backend.memory, "registration"):
        raise Refusal(429, "Too many registrations. Try again later", "注册操作过于频繁，请稍后再试")
    if current["stop_register"]:
        raise Refusal(400, "Registration is closed", "本站已关闭注册")
    if backend.accounts.find(email):
        raise taken()
    if email.partition("@")[2] not in current["email_whitelist_suffix"]:
        raise Refusal(400, "This e-mail provider isn't accepted", "邮箱后缀不在允许范围内")
    if current["is_invite_force"] and not form.get("invite_code"):
        raise Refusal(400, "An invitation code is needed", "必须使用邀请码才可以注册")
    if current["is_email_verify"]:
        use_code(backend, email, form)
    limits.count(backend.memory, "registration")
    account = new_account(email, password=form.get("password"), **NO_PLAN)
    backend.accounts.add(account)
    return success(backend.accounts.open_session(account))


def use_code(backend, email, form):
    """A code holds for one use; whoever guesses is soon stopped."""
    guesses = f"code {email}"
    if limits.is_reached(backend.memory, guesses):
        raise Refusal(429, "Too many wrong codes. Try again later", "验证码错误次数过多，请稍后再试")
    codes = backend.memory.get("codes", {})
    if not form.get("email_code") or codes.get(email, {}).get("code") != form["email_code"]:
        limits.count(backend.memory, guesses)
        raise Refusal(400, "Wrong verification code", "邮箱验证码有误")
    codes[email]["code"] = None


def address_in(form):
    return form.get("email", "").strip().lower()


def unknown():
    return Refusal(400, "No account has this e-mail address", "该邮箱尚未注册")


def taken():
    return Refusal(400, "This e-mail address has an account already", "该邮箱已在系统中存在")

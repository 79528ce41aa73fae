"""The account API: sign-in, what belongs to the account, and everything else that the API's hosts serve."""
import time

import commerce
import gateway
import login_addresses
import notices
import registration
import sign_in
import subscription
import tickets
from accounts import DAY, signed_in
from service import Refusal, Routes, success

routes = Routes(registration.routes, login_addresses.routes, commerce.routes, tickets.routes, notices.routes)
routes.at("GET", "/sub/")(subscription.download)
routes.at("POST", gateway.PATH)(gateway.answer)

MEGABYTE = 1 << 20

SIGN_IN_REFUSALS = {
    "invalid_credentials": (401, "Wrong e-mail or password", "邮箱或密码错误"),
    "rate_limited": (429, "Too many wrong passwords. Try again in a minute", "密码错误次数过多，请稍后再试"),
    "ip_blocked": (400, "This IP address was blocked for the account", "当前登录 IP 已被该账号拉黑"),
}


@routes.at("POST", "/api/v1/passport/auth/login")
def answer_sign_in(backend, request):
    form = request.form()
    account = backend.accounts.find(form.get("email", ""))
    reason = sign_in.reason_against(backend, account, form.get("password"))
    if reason:
        raise Refusal(*SIGN_IN_REFUSALS[reason])
    return success(backend.accounts.open_session(account))


@routes.at("GET", "/api/v1/user/getSubscribe")
def subscription_summary(backend, request):
    return success(subscription.summary(backend, signed_in(backend, request)))


@routes.at("GET", "/api/v1/user/info")
def account_info(backend, request):
    account = signed_in(backend, request)
    return success({name: account[name] for name in ("email", "balance", "expired_at")})


@routes.at("POST", "/api/v1/user/changePassword")
def change_password(backend, request):
    account = signed_in(backend, request)
    form = request.form()
    if form.get("old_password") != account["password"]:
        raise Refusal(400, "The old password is wrong", "旧密码有误")
    backend.accounts.change_password(account["email"], form.get("new_password"))
    return success(True)


@routes.at("GET", "/api/v1/user/stat/getTrafficLog")
def traffic_log(backend, request):
    signed_in(backend, request)
    today = int(time.time()) // DAY
    days = [*range(today - 12, today + 1, 2), *range(today - 13, today + 1, 2)]
    return success([{"record_at": day * DAY, "u": day * 37 % 300 * MEGABYTE, "d": day * 613 % 4000 * MEGABYTE,
                     "server_rate": "1.50" if day % 5 == 0 else "1.00"} for day in days])


@routes.at("GET", "/api/v1/user/server/fetch")
def nodes(backend, request):
    signed_in(backend, request)
    return success(subscription.NODES)

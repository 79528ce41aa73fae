"""The account API: registration rules, sign-in, subscription and nodes."""
import gateway
import subscription
from service import Refusal, Reply, Routes

routes = Routes()
routes.at("GET", "/sub/")(subscription.download)
routes.at("POST", gateway.PATH)(gateway.answer)


def success(data):
    return Reply({"status": "success", "data": data})


def signed_in(backend, request):
    account = backend.accounts.signed_in(request.headers.get("authorization", ""))
    if not account:
        raise Refusal(401, "登录已失效，请重新登录")
    return account


@routes.at("GET", "/api/v1/guest/comm/config")
def registration_rules(backend, request):
    return success({"is_email_verify": 1, "is_invite_force": 0, "stop_register": 0,
                    "email_whitelist_suffix": ["tarsil.test"]})


@routes.at("POST", "/api/v1/passport/auth/login")
def sign_in(backend, request):
    form = request.form()
    account = backend.accounts.find(form.get("email", ""))
    if not account or account["password"] != form.get("password"):
        raise Refusal(401, "邮箱或密码错误")
    return success({"token": account["token"], "auth_data": backend.accounts.open_session(account), "is_admin": 0})


@routes.at("GET", "/api/v1/user/getSubscribe")
def subscription_summary(backend, request):
    return success(subscription.summary(backend, signed_in(backend, request)))


@routes.at("GET", "/api/v1/user/info")
def account_info(backend, request):
    account = signed_in(backend, request)
    return success({name: account[name] for name in ("email", "balance", "expired_at")})


@routes.at("GET", "/api/v1/user/server/fetch")
def nodes(backend, request):
    signed_in(backend, request)
    return success(subscription.NODES)

"""The partner's numbers, each for one verification code, and the customer's login with which they are bought."""
import secrets
import time
import uuid

from registration import mail_code
from service import Routes
from store import refuse, stage_of, success

routes = Routes()

SESSION = 3600

SERVICES = {"1": "Telegram", "2": "WhatsApp", "3": "Google, YouTube, Gmail", "4": "ChatGPT", "5": "TikTok", "6": "LINE"}
# Where a stock isn't told, it turns out when a number is reserved.
COUNTRIES = [
    {"countryId": "1", "countryName": "United States", "cost": "6.80", "stock": 214},
    {"countryId": "2", "countryName": "United Kingdom", "cost": "1.50", "stock": 9},
    {"countryId": "3", "countryName": "Hong Kong", "cost": "4.20"},
    {"countryId": "4", "countryName": "Japan", "cost": "12.00", "stock": 0},
    {"countryId": "5", "countryName": "Germany", "cost": "5.50", "stock": 31},
    {"countryId": "6", "countryName": "Indonesia", "cost": 0.9, "stock": 1280},
    {"countryId": "7", "countryName": "Kazakhstan", "cost": "1.10"},
]
SOLD_OUT_WITHOUT_TELLING = "7"


@routes.at("GET", "/api/airOpen/getAllSmsApplication")
def services(backend, request):
    return success([{"applicationId": number, "title": name} for number, name in SERVICES.items()])


@routes.at("GET", "/api/airOpen/getAllPriceAndCountryByApplicationId")
def prices(backend, request):
    return success(COUNTRIES if request.query["applicationId"] in SERVICES else [])


@routes.at("POST", "/api/pay/qd/customer/send-code")
def send_code(backend, request):
    email = request.json()["email"]
    challenge = str(uuid.uuid4())
    backend.memory.setdefault("storeChallenges", {})[challenge] = {"email": email, "code": mail_code(backend, email)}
    return success({"challenge": challenge, "retryAfter": 60})


@routes.at("POST", "/api/pay/qd/customer/verify")
def verify(backend, request):
    proof = request.json()
    challenges = backend.memory.get("storeChallenges", {})
    if challenges.get(proof["challenge"]) != {"email": proof["email"], "code": proof["code"]}:
        return refuse("Wrong code")
    del challenges[proof["challenge"]]
    token = secrets.token_hex(32)
    backend.memory.setdefault("storeCustomers", {})[token] = {"email": proof["email"], "until": time.time() + SESSION}
    return success({"email": proof["email"], "token": token, "expiresIn": SESSION})


def for_customers(answer):
    """A function (backend, request, e-mail) for those who are logged in with the store."""
    def check(backend, request):
        customer = backend.memory.get("storeCustomers", {}).get(request.headers.get("x-customer-token"))
        if not customer or customer["until"] < time.time():
            return refuse("Log in again")
        return answer(backend, request, customer["email"])

    return check


@routes.at("POST", "/api/pay/qd/customer/logout")
@for_customers
def log_out(backend, request, email):
    del backend.memory["storeCustomers"][request.headers["x-customer-token"]]
    return success(None)


def numbers_of(backend, email=None):
    """The orders for numbers by their own, the oldest first: of one customer, or of all."""
    orders = backend.memory.setdefault("storeOrders", {})
    return {number: order for number, order in orders.items()
            if number.startswith("SMS") and email in (None, order["wish"]["payEmail"])}


@routes.at("POST", "/api/pay/qd/createSmsOrderPay")
@for_customers
def create(backend, request, email):
    """The same order for every request of one purchase."""
    wish = request.json()
    if wish["payEmail"] != email:
        return refuse("Another customer")
    known = numbers_of(backend)
    number = next((number for number, order in known.items()
                   if order["wish"]["clientRequestId"] == wish["clientRequestId"]), None)
    if not number:
        country = next((country for country in COUNTRIES if country["countryId"] == wish["countryId"]), None)
        if not country or country.get("stock") == 0 or country["countryId"] == SOLD_OUT_WITHOUT_TELLING:
            return refuse("Sold out", {"retryable": True, "status": "unavailable"})
        number = f"SMS{len(known) + 1:08}"
        name = f"{SERVICES[wish['applicationId']]} · {country['countryName']}"
        backend.memory["storeOrders"][number] = {"price": float(country["cost"]), "created": time.time(),
                                                 "delivered": "DELIVERED", "wish": wish, "name": name}
    order = backend.memory["storeOrders"][number]
    is_paid = stage_of(backend, order) > 0
    return success({"payOrder": number, "payPrice": f"{order['price']:.2f}", "paid": is_paid}
                   | ({} if is_paid else {"qrcode": f"https://pay.invalid/{number}"}))


def describe(backend, number):
    order = backend.memory["storeOrders"][number]
    stage = stage_of(backend, order)
    is_closed = "closed" in order
    is_waiting = stage == 1 and not is_closed
    return {"orderNo": number, "productName": order["name"], "totalCents": round(order["price"] * 100),
            "paymentStatus": min(stage, 1), "number": f"+44 7700 900{number[-3:]}" if stage else "",
            "smsCode": f"{int(number[3:]) * 7919 % 10**6:06}" if stage == 2 else "",
            "refundStatus": "REFUNDED" if is_closed and stage else "NONE",
            "message": "Ask for the code now. It appears here within minutes." if is_waiting else "",
            "canCancel": stage < 2 and not is_closed}


@routes.at("GET", "/api/pay/qd/customer/sms/orders")
@for_customers
def orders(backend, request, email):
    numbers = list(reversed(numbers_of(backend, email)))
    page, limit = int(request.query["page"]), int(request.query["limit"])
    return success({"list": [describe(backend, number) for number in numbers[(page - 1) * limit:page * limit]],
                    "total": len(numbers)})


@routes.at("POST", "/api/pay/qd/customer/sms/sync")
@for_customers
def refresh(backend, request, email):
    number = request.json()["orderNo"]
    return success(describe(backend, number)) if number in numbers_of(backend, email) else refuse("Unknown order")


@routes.at("POST", "/api/pay/qd/customer/sms/cancel")
@for_customers
def cancel(backend, request, email):
    number = request.json()["orderNo"]
    if number not in numbers_of(backend, email) or not describe(backend, number)["canCancel"]:
        return refuse("It can't be cancelled")
    order = backend.memory["storeOrders"][number]
    order["closed"] = stage_of(backend, order)
    return success(describe(backend, number))

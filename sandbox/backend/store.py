"""The partner's store: accounts, memberships and SIM cards, and the orders for them."""
import hashlib
import re
import time

from service import Reply, Routes

routes = Routes()

MEMBERSHIP, SIM_CARD = 11, 113
CLOSED, UNPAID, PAID = -1, 0, 1


def option(number, name, price, stock=20, **more):
    description = f"<p>{name}.</p><p>Comes with a short guide &amp; is replaced once if the first sign-in fails.</p>"
    return {"categoryId": str(number), "specName": name, "specPrice": price, "specCount": stock,
            "specDescription": description} | more


OPTIONS = {
    3: [option(101, "US Apple ID with Shadowrocket, to keep", "68.00", 23),
        option(102, "Shared US account, one download", "6.50", 140),
        option(103, "Hong Kong Apple ID with Shadowrocket", "75.00", 4, needsManualDelivery=True),
        option(104, "Japan Apple ID with Shadowrocket", "72.00", 0)],
    4: [option(111, "US Apple ID", 25), option(112, "Japan Apple ID", 28.5)],
    5: [option(121, "Quantumult X ID", "45.00")],
    6: [option(131, "Loon ID", "42.00")],
    7: [option(141, "Stash ID", "39.90")],
    8: [option(151, "Google email account, created 2021", "12.50")],
    9: [option(161, "ChatGPT account", "32.00", 8), option(162, "ChatGPT Plus, one month on your own account", "168.00")],
    10: [option(171, "Telegram account, +44, with two-step password", "35.00")],
    12: [option(181, "TikTok account", "18.00")],
    13: [option(191, "LINE account", "26.00")],
    14: [option(201, "X account", "9.90")],
    15: [option(211, "Instagram account", "9.90")],
    16: [option(221, "Facebook account", "15.00")],
    17: [option(231, "WhatsApp account", "30.00")],
    18: [option(241, "Films and series, one month", "29.00", fulfillmentMode="manual")],
    MEMBERSHIP: [{"categoryId": "301", "specName": "Emby, one year", "specPrice": "99.00"}],
}
SIM_CARDS = [
    {"id": "900", "name": "UK SIM card, pay as you go", "price": "60", "stock": 3},
    {"id": "901", "name": "US SIM card, one year", "price": "188.00", "stock": 12, "availableStock": 9},
]


def success(data):
    return Reply({"code": 0, "msg": "", "data": data})


def refuse(message, data=None):
    return Reply({"code": 1, "msg": message, "data": data})


@routes.at("GET", "/api/airOpen/queryProductCategory")
def catalogue(backend, request):
    return success(OPTIONS.get(int(request.query["productType"]), []))


@routes.at("GET", "/api/airOpen/phoneCards")
def sim_cards(backend, request):
    return success(SIM_CARDS)


def membership_number(wish):
    """The same for every request of one purchase, without the e-mail standing in it."""
    identity = re.sub("(.{8})(.{4})(.{4})(.{4})(.{12})", r"\1-\2-\3-\4-\5", wish["checkoutId"])
    text = "\n".join([wish["payEmail"].strip().lower(), "DESKTOP_EMBY_CASH", identity])
    return "ZH" + hashlib.sha256(text.encode()).hexdigest()[:32]


def create(backend, wish, number, options, delivered):
    """What was bought before under this number, or a new order."""
    orders = backend.memory.setdefault("storeOrders", {})
    if number not in orders:
        bought = next((item for item in options if wish["payPlanId"] in (item.get("categoryId"), item.get("id"))), None)
        if not bought or bought.get("specCount", bought.get("stock", 1)) < wish["payAmount"]:
            return refuse("Sold out")
        price = round(float(bought.get("specPrice", bought.get("price"))) * wish["payAmount"], 2)
        orders[number] = {"price": price, "created": time.time(), "delivered": delivered, "wish": wish}
    return success({"payOrder": number, "payPrice": orders[number]["price"],
                    "qrcode": "https://pay.invalid/" + number})


@routes.at("POST", "/api/pay/qd/createAccountOrderPay")
def create_order(backend, request):
    wish = request.json()
    options = SIM_CARDS if "shippingAddress" in wish else [item for kind in OPTIONS.values() for item in kind]
    return create(backend, wish, "SP" + wish["checkoutId"], options, "DELIVERED")


@routes.at("POST", "/api/pay/qd/desktop/emby/checkout")
def create_membership(backend, request):
    wish = request.json()
    return create(backend, wish, membership_number(wish), OPTIONS[MEMBERSHIP], "EMBY_ACCOUNT_READY")


def stage_of(backend, order):
    """0, then 1 once it counts as paid, and after as long again 2: delivered. One that was closed stays as it was."""
    if "closed" in order:
        return order["closed"]
    pay_after = backend.switches.read().get("payAfter", 15)
    age = time.time() - order["created"]
    return 0 if pay_after is None or age < pay_after else 1 if age < 2 * pay_after else 2


@routes.at("GET", "/api/airOpen/checkOrderState")
@routes.at("GET", "/api/pay/qd/desktop/emby/status")
def order_state(backend, request):
    order = backend.memory.get("storeOrders", {}).get(request.query["orderNo"])
    if not order:
        return refuse("Unknown order")
    if "closed" in order:
        return success({"orderState": CLOSED})
    stage = stage_of(backend, order)
    if not stage:
        return success({"orderState": UNPAID})
    return success({"orderState": PAID, "deliveryState": order["delivered"] if stage == 2 else "PREPARING"})

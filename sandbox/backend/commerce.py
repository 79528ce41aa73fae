"""Plans, orders and how they are paid, traffic and invitations, as the account API serves them."""
import secrets
import time

from accounts import DAY, GIGABYTE, signed_in
from service import Refusal, Reply, Routes, success
from switches import merged

routes = Routes()

CHECKOUT = "/api/v1/user/app-checkout/"
ORDERS = "/api/v1/user/order/"
PENDING, ACTIVE, CANCELLED, DONE = range(4)

METHODS = [
    {"id": 1, "name": "Alipay", "payment": "AlipayF2F", "handling_fee_fixed": 0, "handling_fee_percent": 2},
    {"id": 2, "name": "WeChat Pay", "payment": "WechatPay", "handling_fee_fixed": 40, "handling_fee_percent": 0},
]
DAYS = {"month_price": 30, "quarter_price": 91, "half_year_price": 182, "year_price": 365, "two_year_price": 730,
        "three_year_price": 1095}


def plan(number, name, transfer, **prices):
    content = f"<p>For reading, films and work.</p><ul><li>8 locations</li><li>{transfer} GB</li></ul>"
    return {"id": number, "name": name, "content": content, "transfer_enable": transfer, "speed_limit": None,
            "device_limit": 3, "sell": 1, "renew": 1, "capacity_limit": None} | prices


PLANS = [
    plan(1, "Basic", 100, month_price=1500, year_price=15000, reset_price=500),
    plan(2, "Pro", 500, month_price=3000, year_price=30000),
    plan(3, "Free", 5, month_price=0),
    plan(4, "Pack", 1000, onetime_price=9900),
    plan(5, "Gone", 10, month_price=100) | {"capacity_limit": 0},
]


def plans(backend):
    changes = backend.switches.read().get("plans", {})
    return [merged(item, changes.get(str(item["id"]), {})) for item in PLANS]


@routes.at("GET", "/api/v1/user/plan/fetch")
def fetch_plans(backend, request):
    signed_in(backend, request)
    wanted = request.query.get("id")
    return success([item for item in plans(backend) if wanted in (None, str(item["id"]))])


def refuse(http_status, code, message, **data):
    return Reply({"status": "fail", "message": message, "data": {"code": code} | data}, http_status)


def shop(backend, account):
    """What belongs to the account, whoever signs in to it: orders, quotes, and answers by their idempotency keys."""
    shops = backend.memory.setdefault("shops", {})
    if account["email"] not in shops:
        shops[account["email"]] = {"orders": former_orders(), "quotes": {}, "answers": {}}
    return shops[account["email"]]


def former_orders():
    """Three pages in all states, the newest first. None of them was made in the checkout, so none is in its way."""
    now = int(time.time())
    prices = {"month_price": 1500, "reset_price": 500, "year_price": 15000}
    orders = []
    for number in range(13):
        period = list(prices)[number % 3]
        status = (PENDING, DONE, CANCELLED, DONE, ACTIVE)[number % 5]
        made = now - (number + 1) * 20 * DAY
        orders.append({"trade_no": f"TA{made}{number:04}", "plan_id": 1, "period": period, "status": status,
                       "total_amount": prices[period], "created_at": made, "plan": {"name": "Basic"},
                       "paid_at": made + 60 if status in (ACTIVE, DONE) else None, "payment": {"name": "Alipay"},
                       "requested": None, "quote": None})
    return orders


def settle(backend, account, order):
    own = backend.memory["accounts"][account["email"]]
    order.update(status=DONE, paid_at=int(time.time()))
    bought = next(item for item in plans(backend) if item["id"] == order["plan_id"])
    if order["period"] == "reset_price" or own["plan_id"] != bought["id"]:
        own.update(u=0, d=0)  # who renews his plan goes on with what is left of it
    if order["period"] == "reset_price":
        return
    size = bought["transfer_enable"] * GIGABYTE
    start = max(time.time(), own["expired_at"] or 0)
    own.update(plan_id=bought["id"], transfer_enable=size,
               plan={"id": bought["id"], "name": bought["name"], "transfer_enable": size},
               expired_at=int(start + DAYS.get(order["period"], 30) * DAY))


def own_orders(backend, account):
    pay_after = backend.switches.read().get("payAfter", 15)
    orders = shop(backend, account)["orders"]
    for order in orders:
        if order["status"] == PENDING and order["requested"] and pay_after is not None:
            if time.time() >= order["requested"] + pay_after:
                settle(backend, account, order)
    return orders


def quote_for(backend, account, wish):
    item = next((item for item in plans(backend) if item["id"] == wish["plan_id"]), None)
    price = item and item.get(wish["period"])
    if price is None:
        raise Refusal(400, "This plan isn't sold for this period", "该套餐不支持此周期")
    if wish["coupon_code"] not in (None, "SAVE10"):
        raise Refusal(400, "Invalid coupon", "优惠券无效")
    coupon = price // 10 if wish["coupon_code"] else 0
    order = price - coupon
    balance = min(account["balance"], order) if wish["use_balance"] else 0
    outside = order - balance
    method = next((method for method in METHODS if method["id"] == wish["payment_id"]), METHODS[0])
    fee = method["handling_fee_fixed"] + round(outside * method["handling_fee_percent"] / 100) if outside else 0
    return {
        "quote_id": secrets.token_hex(8), "expires_at": int(time.time()) + backend.switches.read().get("quoteFor", 300),
        "plan_id": item["id"], "plan_name": item["name"], "period": wish["period"], "currency": "CNY",
        "use_balance": wish["use_balance"], "coupon_code": wish["coupon_code"], "can_confirm": True,
        "amounts": {"original_amount": price, "member_discount_amount": 0, "coupon_discount_amount": coupon,
                    "discount_amount": coupon, "surplus_amount": 0, "surplus_refund_amount": 0, "order_amount": order,
                    "wallet_balance": account["balance"], "balance_amount": balance, "external_amount": outside,
                    "handling_amount": fee, "payable_amount": outside + fee},
        "payment_method": method, "payment_methods": METHODS}


@routes.at("POST", CHECKOUT + "quote")
def quote(backend, request):
    account = signed_in(backend, request)
    orders = own_orders(backend, account)
    unpaid = next((order for order in orders if order["status"] == PENDING and order["quote"]), None)
    if unpaid:
        return refuse(409, "ORDER_INCOMPLETE", "There is an unpaid order", quote=unpaid["quote"],
                       trade_no=unpaid["trade_no"], status=PENDING)
    wish = request.json()
    made = quote_for(backend, account, wish)
    shop(backend, account)["quotes"][made["quote_id"]] = [wish, made]
    return success(made)


@routes.at("POST", CHECKOUT + "confirm")
def confirm(backend, request):
    account = signed_in(backend, request)
    own = shop(backend, account)
    body = request.json()
    if body["idempotency_key"] in own["answers"]:
        return success(own["answers"][body["idempotency_key"]])
    wish, made = own["quotes"].get(body["quote_id"], [None, None])
    if not made or made["expires_at"] < time.time():
        return refuse(400, "QUOTE_EXPIRED", "The quote has run out")
    item = next(item for item in plans(backend) if item["id"] == made["plan_id"])
    if item["capacity_limit"] is not None and item["capacity_limit"] <= 0:
        raise Refusal(400, "This plan is sold out", "该套餐已售罄")
    now = quote_for(backend, account, wish)
    if now["amounts"] != made["amounts"]:
        own["quotes"][now["quote_id"]] = [wish, now]
        return refuse(409, "QUOTE_CHANGED", "The price has changed", quote=now)
    order = {"trade_no": "T" + secrets.token_hex(6), "plan_id": item["id"], "period": made["period"],
             "total_amount": made["amounts"]["order_amount"], "status": PENDING, "created_at": int(time.time()),
             "paid_at": None, "plan": {"name": item["name"]},
             "payment": {"name": made["payment_method"]["name"]} if made["amounts"]["external_amount"] else None,
             "requested": None, "quote": made}
    own["orders"].insert(0, order)
    backend.memory["accounts"][account["email"]]["balance"] -= made["amounts"]["balance_amount"]
    if made["amounts"]["external_amount"] == 0:
        settle(backend, account, order)
    answer = {"trade_no": order["trade_no"], "status": ACTIVE if order["paid_at"] else PENDING, "quote": made}
    own["answers"][body["idempotency_key"]] = answer
    return success(answer)


def find_order(backend, account, number):
    order = next((order for order in own_orders(backend, account) if order["trade_no"] == number), None)
    if not order:
        raise Refusal(400, "Unknown order")
    return order


@routes.at("POST", CHECKOUT + "payment")
def payment(backend, request):
    account = signed_in(backend, request)
    own = shop(backend, account)
    body = request.json()
    if body["idempotency_key"] in own["answers"]:
        return success(own["answers"][body["idempotency_key"]])
    order = find_order(backend, account, body["trade_no"])
    order["requested"] = time.time()
    answer = {"trade_no": order["trade_no"], "status": order["status"], "type": 1, "payment_status": "ready",
              "data": "https://pay.invalid/" + order["trade_no"]}
    own["answers"][body["idempotency_key"]] = answer
    return success(answer)


@routes.at("GET", CHECKOUT + "status")
def status(backend, request):
    order = find_order(backend, signed_in(backend, request), request.query["trade_no"])
    state = "none" if order["status"] else "ready" if order["requested"] else "not_requested"
    url = {"url": "https://pay.invalid/" + order["trade_no"]} if state == "ready" else None
    return success({"trade_no": order["trade_no"], "status": order["status"], "payment_status": state, "data": url})


def shown(order):
    return {name: value for name, value in order.items() if name not in ("quote", "requested")}


@routes.at("GET", ORDERS + "fetch")
def fetch_orders(backend, request):
    return success([shown(order) for order in own_orders(backend, signed_in(backend, request))])


@routes.at("GET", ORDERS + "detail")
def order_detail(backend, request):
    return success(shown(find_order(backend, signed_in(backend, request), request.query.get("trade_no"))))


@routes.at("GET", ORDERS + "check")
def check_order(backend, request):
    return success(find_order(backend, signed_in(backend, request), request.query.get("trade_no"))["status"])


@routes.at("POST", ORDERS + "cancel")
def cancel(backend, request):
    account = signed_in(backend, request)
    order = find_order(backend, account, request.form().get("trade_no"))
    if order["status"] != PENDING:
        raise Refusal(400, "Only an unpaid order can be cancelled")
    order["status"] = CANCELLED
    if order["quote"]:
        backend.memory["accounts"][account["email"]]["balance"] += order["quote"]["amounts"]["balance_amount"]
    return success(True)


@routes.at("GET", ORDERS + "getPaymentMethod")
def payment_methods(backend, request):
    signed_in(backend, request)
    return success(METHODS)


@routes.at("POST", ORDERS + "save")
def save_order(backend, request):
    """Has no key: asked twice, it makes two orders."""
    account = signed_in(backend, request)
    form = request.form()
    item = next((item for item in plans(backend) if str(item["id"]) == form.get("plan_id")), None)
    price = item and item.get(form.get("period"))
    if price is None:
        raise Refusal(400, "This plan isn't sold for this period", "该套餐不支持此周期")
    order = {"trade_no": "T" + secrets.token_hex(6), "plan_id": item["id"], "period": form["period"],
             "total_amount": price, "status": PENDING, "created_at": int(time.time()), "paid_at": None,
             "plan": {"name": item["name"]}, "payment": None, "requested": None, "quote": None}
    shop(backend, account)["orders"].insert(0, order)
    return success(order["trade_no"])


@routes.at("POST", ORDERS + "checkout")
def checkout_order(backend, request):
    account = signed_in(backend, request)
    form = request.form()
    order = find_order(backend, account, form.get("trade_no"))
    if order["status"] != PENDING:
        raise Refusal(400, "This order can't be paid")
    if order["total_amount"] == 0:
        settle(backend, account, order)
        return Reply({"type": -1, "data": True})
    method = next((method for method in METHODS if str(method["id"]) == form.get("method")), None)
    if not method:
        raise Refusal(400, "Unknown payment method")
    order.update(requested=time.time(), payment={"name": method["name"]})
    return Reply({"type": 1, "data": "https://pay.invalid/" + order["trade_no"]})


def invitations(backend, account):
    now = int(time.time())
    return backend.memory.setdefault("invitations", {}).setdefault(account["email"], {
        "codes": [{"code": code, "created_at": now - age * DAY} for code, age in
                  (("LINWEI8K", 300), ("FAMILY26", 160), ("Q7RT3XZA", 50))],
        "available": 128650})


@routes.at("GET", "/api/v1/user/invite/fetch")
def invite_summary(backend, request):
    own = invitations(backend, signed_in(backend, request))
    return success({"codes": own["codes"], "stat": [27, 394080, 12345, 20, own["available"]]})


@routes.at("GET", "/api/v1/user/invite/details")
def commission_records(backend, request):
    signed_in(backend, request)
    today = int(time.time()) // DAY
    amounts = (5960, 600, 19960, 2560, 1680, 103200)
    return success([{"get_amount": amount, "created_at": (today - 7 - 19 * age) * DAY}
                    for age, amount in enumerate(amounts)])


@routes.at("GET", "/api/v1/user/invite/save")
def make_invite_code(backend, request):
    own = invitations(backend, signed_in(backend, request))
    own["codes"].append({"code": secrets.token_hex(4).upper(), "created_at": int(time.time())})
    return success(True)


@routes.at("POST", "/api/v1/user/transfer")
def transfer_commission(backend, request):
    account = signed_in(backend, request)
    own = invitations(backend, account)
    amount = int(request.form().get("transfer_amount"))
    if not 0 < amount <= own["available"]:
        raise Refusal(400, "Not enough commission", "佣金余额不足")
    own["available"] -= amount
    backend.memory["accounts"][account["email"]]["balance"] += amount
    return success(True)

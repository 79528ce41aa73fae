"""The partner's IP services: what can be chosen, what it costs, and the orders."""
import hashlib
import time

from service import Routes
from store import refuse, success

routes = Routes()

PLANS = {"basic": ("Basic", 1), "standard": ("Standard", 1.4), "premium": ("Premium", 2), "dedicated": ("Dedicated", 1)}
SERVICES = {  # Label, plans, price of a GB, a piece or a package for a month
    "rotating-residential": ("Rotating residential IP", ["basic", "premium"], 18),
    "rotating-mobile": ("Rotating mobile IP", ["basic"], 36),
    "static-residential-ipv4": ("Static residential IPv4", ["basic", "standard", "premium"], 32),
    "static-datacenter-ipv4": ("Static data centre IPv4", ["basic", "standard"], 12.5),
    "static-residential-ipv6": ("Static residential IPv6", [], 6),
    "static-datacenter-ipv6": ("Static data centre IPv6", [], 1.5),
    "dedicated-mobile": ("Dedicated mobile IP", ["dedicated"], 240),
}
SOLD_OUT_PLANS = {("static-datacenter-ipv4", "standard")}

COUNTRIES = ["US", "GB", "DE", "JP", "SG", "BR"]
REGIONS = {
    "US": {"us-ca": "California", "us-ny": "New York", "us-tx": "Texas"},
    "GB": {"gb-eng": "England", "gb-sct": "Scotland"},
}
CITIES = {  # Label, region, and the providers that are there, if not all
    "US": {"us-la": ("Los Angeles", "us-ca", ["us-harbor"]), "us-sf": ("San Francisco", "us-ca", None),
           "us-nyc": ("New York City", "us-ny", None), "us-dallas": ("Dallas", "us-tx", ["us-plains", "us-harbor"])},
    "GB": {"gb-london": ("London", "gb-eng", None), "gb-glasgow": ("Glasgow", "gb-sct", None)},
    "DE": {"de-berlin": ("Berlin", None, None), "de-munich": ("Munich", None, None)},
}
ISPS = {
    "US": {"us-harbor": "Harbor Fiber", "us-plains": "Plains Cable", "us-summit": "Summit Broadband"},
    "GB": {"gb-thistle": "Thistle Net"},
    "DE": {"de-linden": "Linden Netz"},
}
PACKAGES = {"10": "10 addresses", "50": "50 addresses", "200": "200 addresses"}
SOLD_OUT = {"countries": {"SG": 0}, "regions": {"US": {"us-tx": 0}}, "cities": {"US": {"us-sf": 0}},
            "isps": {"US": {"us-summit": 0}}}


@routes.at("GET", "/api/airOpen/getProxyService")
def services(backend, request):
    def plans(service, names):
        return {"plans": [{"id": plan, "label": PLANS[plan][0]} for plan in names]} if names else {}

    return success({
        "services": [{"id": service, "label": label} | plans(service, names)
                     for service, (label, names, _) in SERVICES.items()],
        "metadata": {
            "orderable": {"services": {service: True for service in SERVICES}},
            "visibility": {"services": {service: True for service in SERVICES}},
            "availability": {"services": {
                service: {"plans": {plan: (service, plan) not in SOLD_OUT_PLANS for plan in names}}
                for service, (_, names, _) in SERVICES.items()}},
        },
    })


@routes.at("GET", "/api/airOpen/getProxyServiceOptions")
def options(backend, request):
    def listed(places):
        return {country: [{"id": place, "label": label} for place, label in known.items()]
                for country, known in places.items()}

    def city(place, label, region, isps):
        known = {"region": region, "isps": isps}
        return {"id": place, "label": label} | {key: value for key, value in known.items() if value}

    return success({
        "serviceId": request.query["serviceId"],
        "countries": COUNTRIES,
        "periods": {"months": [1, 3, 6, 12], "days": [1, 7]},
        "packages": [{"id": package, "label": label} for package, label in PACKAGES.items()],
        "regions": listed(REGIONS),
        "cities": {country: [city(place, *told) for place, told in known.items()] for country, known in CITIES.items()},
        "isps": listed(ISPS),
        "metadata": {"availability": SOLD_OUT | {
            "periodsPerCountry": {"JP": {"months": {"1": True, "3": True, "6": False}, "days": {"7": True}}},
            "traffic": {"min": 5, "max": 500},
            "quantity": {"min": 1, "max": 100},
        }},
    })


def price(service, plan, amount, length, unit):
    times = length / 30 if unit == "days" else length
    return round(SERVICES[service][2] * PLANS.get(plan, ("", 1))[1] * amount * times, 2)


@routes.at("GET", "/api/airOpen/getFinalPrice")
def final_price(backend, request):
    wish = request.query
    amount = next(int(wish[key]) for key in ("traffic", "packageId", "quantity") if key in wish)
    return success(price(wish["serviceId"], wish.get("planId"), amount, int(wish.get("period", 1)),
                         wish.get("periodUnit")))


@routes.at("POST", "/api/pay/qd/createProxyOrderPay")
def create_order(backend, request):
    """What was bought before under this number, or a new order."""
    wish = request.json()
    identity = "\n".join([wish["payEmail"], "PROXY_CASH", wish["checkoutId"]])
    number = "PROXY" + hashlib.sha256(identity.encode()).hexdigest()[:32]
    orders = backend.memory.setdefault("storeOrders", {})
    if number not in orders:
        if SOLD_OUT["countries"].get(wish.get("country")) == 0:
            return refuse("Sold out")
        period = wish.get("period", {"value": 1, "unit": "months"})
        cost = price(wish["serviceId"], wish.get("planId"), wish.get("traffic", wish["payAmount"]), period["value"],
                     period["unit"])
        orders[number] = {"price": cost, "created": time.time(), "delivered": "DELIVERED", "wish": wish}
    return success({"payOrder": number, "payAmount": orders[number]["price"],
                    "qrcode": "https://pay.invalid/" + number})

"""The web that the program's tools ask: is there a connection, which address has it, and which services work there?"""
from service import Reply, Routes

routes = Routes()

PLACE = {"latitude": 34.05, "longitude": -118.24}

# The same address as five services tell it, each in its own words.
ADDRESS = {
    "/ip/a": {"ip": "203.0.113.20", "success": True, "country": "United States", "country_code": "US",
              "region": "California", "city": "Los Angeles", **PLACE,
              "connection": {"isp": "Sandbox Net", "org": "Sandbox", "asn": 64500},
              "timezone": {"id": "America/Los_Angeles"}},
    "/ip/b": {"query": "203.0.113.20", "countryCode": "US", "lat": PLACE["latitude"], "lon": PLACE["longitude"]},
    "/ip/c": {"ip": "203.0.113.20", "cc": "US", **PLACE},
    "/ip/d": {"ip": "203.0.113.20", "cc": "US"},
    "/ip/e": {"ip": "203.0.113.20", "country": "US", "loc": f"{PLACE['latitude']},{PLACE['longitude']}"},
}


@routes.at("GET", "/ip/")
def address(backend, request):
    return Reply(ADDRESS[request.path]) if request.path in ADDRESS else Reply(status=404)


@routes.at("GET", "/generate_204")
def no_content(backend, request):
    return Reply(status=204)


@routes.at("GET", "/connecttest.txt")
def connect_test(backend, request):
    return Reply("Connect Test")


@routes.at("GET", "/")
def front_page(backend, request):
    return Reply("<!doctype html><title>Sandbox</title>", headers={"Content-Type": "text/html"})


def page(backend, request):
    return Reply("<!doctype html><title>Sandbox</title>")


# Two services tell the region, one by its address, and each of the others answers in a way of its own.
for path in "/netflix/hk-en/", "/netflix/title/", "/tiktok/":
    routes.at("GET", path)(page)


@routes.at("GET", "/netflix/")
def film_service(backend, request):
    return Reply(status=302, headers={"Location": "/netflix/hk-en/"})


@routes.at("GET", "/youtube/")
def video_service(backend, request):
    return Reply('<script>{"countryCode": "JP"}</script>')


@routes.at("GET", "/disneyplus/")
def refused_here(backend, request):
    return Reply(status=451)


@routes.at("GET", "/chatgpt/")
def without_front_page(backend, request):
    return Reply(status=404)


@routes.at("GET", "/gemini/")
def out_of_order(backend, request):
    return Reply(status=503)


@routes.at("GET", "/claude/")
def too_slow(backend, request):
    return Reply("<!doctype html><title>Sandbox</title>", seconds=60)

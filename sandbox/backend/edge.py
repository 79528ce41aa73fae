"""The network that the address search measures: its ranges, latencies and downloads. 127.0.0.2 is the faster address."""
from service import Reply, Routes

routes = Routes()

HEADERS = {"CF-RAY": "8c1f-LAX"}


@routes.at("GET", "/__down")
def download(backend, request):
    size = min(int(request.query["bytes"]), 10_000_000)
    return Reply(bytes(size), headers=HEADERS, seconds=0.05 if request.host == "fast" else 0.8)


@routes.at("GET", "/cdn-cgi/trace")
def trace(backend, request):
    return Reply("fl=sandbox\n", headers=HEADERS)


@routes.at("GET", "/ips-v4")
def ranges(backend, request):
    return Reply("127.0.0.0/29\n")

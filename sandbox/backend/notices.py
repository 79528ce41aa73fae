"""What the operator has to say, as the account API serves it: notices for everybody, and short messages for one account.

To news@tarsil.test he has more to say than to others: a notice that is to pop up, and messages.
"""
import time
from pathlib import Path

from accounts import DAY, signed_in
from service import Refusal, Reply, Routes

routes = Routes()

PICTURE = "/notices/routes.png"
NOTICES_A_PAGE = 5
NEWS = "news@tarsil.test"

MAINTENANCE = """
<p>On <b>Saturday, from 03:00 to 05:00</b> (UTC+8) all Hong Kong nodes get new hardware. They will be gone for up to
twenty minutes, one after another.</p>
<blockquote>You needn’t do anything if your node is chosen automatically: another one takes over.</blockquote>
<h3>If you chose a node yourself</h3>
<ul><li>Choose a node in Taiwan or Japan before you go to bed.</li>
<li>Or switch to the group “Automatic” on the page “Nodes”.</li></ul>
<p>The state of the work is shown on <a href="/status">our status page</a>. Thank you for your patience.</p>"""

NEW_ROUTES = """
<p>Three new nodes stand in Japan since this morning. They lead through their own line and stay fast in the evening,
when the public ones are full.</p>
<ul><li><b>Japan 03 Tokyo IEPL</b> and <b>Japan 04 Tokyo IEPL</b> for calls and games</li>
<li><b>Japan 05 Osaka</b> for large downloads, counted at half the rate</li></ul>
<p>All plans include them. <a href="/help/nodes">How to choose a node</a></p>"""

# An editor that others can write to: none of this may run, load or open anything.
CARELESS = """
<p onclick="alert(1)">You can pay in <a href="/shop">our shop</a>, <a href="javascript:alert(1)">by card</a> or
<a href="file:///etc/passwd">in cash</a>.<script>alert(1)</script><img src="file:///etc/passwd"></p>
<table><tr><td>Whoever pays for a year <b>gets a month more"""


def notice(number, title, content, age, **members):
    day = int(time.time()) // DAY * DAY
    return {"id": number, "title": title, "content": content, "tags": [], "img_url": None,
            "created_at": day - age * DAY, "updated_at": day - age * DAY} | members


def notices(account):
    short = ("Longer hours for support", "Happy New Year", "The client speaks Russian", "Welcome")
    pops_up = {"tags": ["弹窗"]} if account["email"] == NEWS else {}
    return [
        notice(11, "Maintenance of the Hong Kong nodes on Saturday", MAINTENANCE, 1, **pops_up),
        notice(9, "New routes to Tokyo and Osaka", NEW_ROUTES, 3, img_url=PICTURE),
        notice(8, "Ways to pay", CARELESS, 5),
        *(notice(7 - place, title, f"<p>{title}.</p>", 20 + 30 * place) for place, title in enumerate(short)),
    ]


@routes.at("GET", "/api/v1/user/notice/fetch")
def fetch_notices(backend, request):
    everything = notices(signed_in(backend, request))
    start = (int(request.query.get("current", 1)) - 1) * NOTICES_A_PAGE
    return Reply({"data": everything[start:start + NOTICES_A_PAGE], "total": len(everything)})


@routes.at("GET", PICTURE)
def picture(backend, request):
    return Reply((Path(__file__).parent / "pictures/routes.png").read_bytes(), headers={"Content-Type": "image/png"})


def messages():
    published = int(time.time()) // DAY * DAY
    texts = [
        ("Your order is ready: see what it brings", "Your order", "", "tarsil://page/orders"),
        ("From Saturday on your plan includes three new nodes in Japan, without any change of its price", "More nodes",
         "Three nodes in Japan are yours from Saturday on.\n\nThey lead through a line of their own and stay fast in the "
         "evening. Your plan and its price stay as they are.", ""),
        ("Tell us how you like the new client 💬", "", "Write to support: we read everything.", "https://example.com/"),
    ]
    return [{"id": number, "marquee_text": text, "title": title, "detail_text": detail, "action_url": url,
             "priority": 0, "published_at": published, "expires_at": None}
            for number, (text, title, detail, url) in enumerate(texts, 1)]


def read_by(backend, request):
    """The numbers that the account has read, by the token in the body: there is no Authorization here."""
    account = backend.accounts.find_by("token", request.json().get("token"))
    if not account:
        raise Refusal(401, "Unknown token")
    return account, backend.memory.setdefault("read_messages", {}).setdefault(account["email"], [])


@routes.at("POST", "/api/v1/app/site-message/unread")
def unread_messages(backend, request):
    account, read = read_by(backend, request)
    unread = [message for message in messages() if account["email"] == NEWS and message["id"] not in read]
    return Reply({"status": 1, "data": unread[:request.json()["limit"]]})


@routes.at("POST", "/api/v1/app/site-message/read")
def mark_read(backend, request):
    _, read = read_by(backend, request)
    number = request.json()["message_id"]
    if number not in read:
        read.append(number)
    return Reply({"status": 1, "data": True})

"""Support tickets, as the account API serves them. Support answers by itself some seconds after a message."""
import time

from accounts import DAY, signed_in
from service import Refusal, Routes, success

routes = Routes()

USER = "/api/v1/user/"
OPEN, CLOSED = range(2)
ANSWER = "Thank you for telling us. Please choose another node in the same city and try again. Does that help?"


def desk(backend, account):
    """The account's tickets, and the number of the next ticket or message."""
    desks = backend.memory.setdefault("tickets", {})
    if account["email"] not in desks:
        desks[account["email"]] = own = {"next": 10401, "tickets": []}
        for ticket in former_tickets():
            add(own, *ticket)
        own["tickets"][-1]["read"] = 0
    return desks[account["email"]]


def former_tickets():
    """More open ones than the program loads at once. The latest has an answer that nobody has read."""
    now = int(time.time())
    cities = ("Hong Kong", "Tokyo", "Singapore", "Los Angeles", "Frankfurt", "Sydney")
    subjects = ("{} is slow in the evening", "Films stop after a minute on {}", "Games don't find a server by {}",
                "{} asks me to prove that I am human", "Calls break off on {}")
    texts = [subject.format(city) for subject in subjects for city in cities]
    for number, text in enumerate(texts):
        yield text, 1, text + ". Other nodes work.", now - (40 - number) * DAY, OPEN, number % 3 > 0
    yield "Refund for an order paid twice", 2, "I paid for the same order twice.", now - 9 * DAY, CLOSED, True
    yield "Where do I find my invoices?", 0, "I need them for my taxes.", now - 8 * DAY, CLOSED, True
    yield ("A film service asks for a household code", 1, "Since this evening it asks for a code. Other nodes work.",
           now - 3600, OPEN, True)


def add(own, subject, level, message, moment, status=OPEN, answered=False):
    ticket = {"id": new_number(own), "subject": subject, "level": level, "status": status, "messages": []}
    write(own, ticket, message, moment)
    if answered:
        write(own, ticket, ANSWER, moment + 600, is_me=False)
    ticket["read"] = ticket["messages"][-1]["id"]
    own["tickets"].append(ticket)


def new_number(own):
    own["next"] += 1
    return own["next"]


def write(own, ticket, message, moment, is_me=True):
    ticket["messages"].append({"id": new_number(own), "is_me": is_me, "message": message, "created_at": int(moment)})


def tickets(backend, request):
    """With the answers that have come in the meantime."""
    own = desk(backend, signed_in(backend, request))
    answer_after = backend.switches.read().get("answerAfter", 8)
    for ticket in own["tickets"]:
        latest = ticket["messages"][-1]
        is_new = latest["created_at"] > time.time() - DAY and latest["is_me"] and ticket["status"] == OPEN
        if is_new and answer_after is not None and time.time() >= latest["created_at"] + answer_after:
            write(own, ticket, ANSWER, time.time(), is_me=False)
    return own["tickets"]


def find(backend, request, number):
    ticket = next((ticket for ticket in tickets(backend, request) if str(ticket["id"]) == number), None)
    if not ticket:
        raise Refusal(400, "Unknown ticket", "工单不存在")
    return ticket


def latest_answer(ticket):
    return max((message["id"] for message in ticket["messages"] if not message["is_me"]), default=0)


def counts(own):
    return {"unread_count": sum(latest_answer(ticket) > ticket["read"] for ticket in own),
            "open_count": sum(ticket["status"] == OPEN for ticket in own),
            "closed_count": sum(ticket["status"] == CLOSED for ticket in own)}


@routes.at("GET", USER + "ticket-sync/summary")
def summary(backend, request):
    return success(counts(tickets(backend, request)))


@routes.at("GET", USER + "ticket-sync/fetch")
def fetch(backend, request):
    own = tickets(backend, request)
    wanted = sorted((ticket for ticket in own if str(ticket["status"]) == request.query["status"]),
                    key=lambda ticket: [ticket["messages"][-1][name] for name in ("created_at", "id")], reverse=True)
    limit = int(request.query["limit"])
    start = (int(request.query["page"]) - 1) * limit
    items = [{"id": ticket["id"], "subject": ticket["subject"], "status": ticket["status"],
              "reply_status": int(ticket["messages"][-1]["is_me"]), "updated_at": ticket["messages"][-1]["created_at"],
              "unread": latest_answer(ticket) > ticket["read"], "latest_reply_id": latest_answer(ticket)}
             for ticket in wanted[start : start + limit]]
    return success({"items": items, "has_more": len(wanted) > start + limit, **counts(own)})


@routes.at("GET", USER + "ticket-sync/detail")
def detail(backend, request):
    ticket = find(backend, request, request.query["id"])
    return success({name: ticket[name] for name in ("id", "subject", "status", "messages")}
                   | {"latest_reply_id": latest_answer(ticket)})


@routes.at("POST", USER + "ticket-sync/read")
def mark_read(backend, request):
    form = request.form()
    ticket = find(backend, request, form["ticket_id"])
    ticket["read"] = max(ticket["read"], int(form["last_read_message_id"]))
    return success(True)


@routes.at("POST", USER + "ticket/save")
def save(backend, request):
    form = request.form()
    if not form["subject"] or not form["message"] or form["level"] not in ("0", "1", "2"):
        raise Refusal(400, "Subject, level and message are wanted", "请填写完整")
    own = desk(backend, signed_in(backend, request))
    add(own, form["subject"], int(form["level"]), form["message"], time.time())
    return success(True)


@routes.at("POST", USER + "ticket/reply")
def reply(backend, request):
    form = request.form()
    ticket = find(backend, request, form["id"])
    if ticket["status"] == CLOSED:
        raise Refusal(400, "The ticket is closed", "工单已关闭")
    write(desk(backend, signed_in(backend, request)), ticket, form["message"], time.time())
    return success(True)


@routes.at("POST", USER + "ticket/close")
def close(backend, request):
    find(backend, request, request.form()["id"])["status"] = CLOSED
    return success(True)

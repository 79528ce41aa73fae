"""Support tickets, as the account API serves them."""
import time

from accounts import DAY, signed_in
from service import Refusal, Routes, success

routes = Routes()


def tickets_of(backend, account):
    """More than a page of open ones, the oldest first."""
    tickets = backend.memory.setdefault("tickets", {})
    if account["email"] not in tickets:
        now = int(time.time())
        tickets[account["email"]] = [
            {"id": number, "subject": f"Question {number}", "status": 0 if number > 2 else 1, "reply_status": 0,
             "updated_at": now - (40 - number) * DAY, "unread": number == 33, "latest_reply_id": 10 * number}
            for number in range(1, 34)]
    return tickets[account["email"]]


@routes.at("GET", "/api/v1/user/ticket-sync/fetch")
def fetch_tickets(backend, request):
    tickets = tickets_of(backend, signed_in(backend, request))
    page, limit = int(request.query.get("page", 1)), int(request.query.get("limit", 30))
    wanted = [ticket for ticket in tickets if str(ticket["status"]) == request.query.get("status", "0")]
    count = lambda test: sum(map(test, tickets))
    return success({"items": wanted[(page - 1) * limit:page * limit], "has_more": len(wanted) > page * limit,
                    "unread_count": count(lambda ticket: ticket["unread"]),
                    "open_count": count(lambda ticket: ticket["status"] == 0),
                    "closed_count": count(lambda ticket: ticket["status"] == 1)})


@routes.at("POST", "/api/v1/user/ticket/save")
def open_ticket(backend, request):
    tickets = tickets_of(backend, signed_in(backend, request))
    form = request.form()
    if not form.get("subject") or not form.get("message"):
        raise Refusal(400, "Subject and message are wanted", "请填写主题和内容")
    number = max(ticket["id"] for ticket in tickets) + 1
    tickets.append({"id": number, "subject": form["subject"], "status": 0, "reply_status": 1,
                    "updated_at": int(time.time()), "unread": False, "latest_reply_id": 10 * number})
    return success(True)

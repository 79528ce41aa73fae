"""What a service is made of: requests, replies, and the routes from the one to the other."""
import json
from email import message_from_bytes
from urllib.parse import parse_qsl, urlsplit


class Request:
    def __init__(self, host, method, target, headers, body):
        parts = urlsplit(target)
        self.host = host
        self.method = method
        self.path = parts.path
        self.query = dict(parse_qsl(parts.query, keep_blank_values=True))
        self.headers = {name.lower(): value for name, value in headers.items()}
        self.body = body
        self.exchange = None  # With the gateway, once the request is opened.
        self.action = {}  # What backend.json wants instead of the usual answer.

    def names(self):
        """Where backend.json may have an action for this request, the closest first."""
        operation = [f"op:{self.exchange.body.get('op')}"] if self.exchange else []
        names = operation + [self.path]
        return [f"{self.host} {name}" for name in names] + names

    def form(self):
        """The fields of a multipart form, the only kind of form that the program sends."""
        head = f"Content-Type: {self.headers.get('content-type')}\r\n\r\n".encode()
        message = message_from_bytes(head + self.body)
        if message.get_content_type() != "multipart/form-data" or not message.is_multipart():
            raise Refusal(400, "A multipart form is wanted")
        return {part.get_param("name", header="content-disposition"): part.get_payload(decode=True).decode()
                for part in message.get_payload()}

    def json(self):
        try:
            return json.loads(self.body)
        except ValueError as fault:
            raise Refusal(400, "JSON is wanted") from fault

    def readable_body(self):
        """For the list of requests: the opened body, the fields, the JSON value, or the text as it came."""
        if self.exchange:
            return self.exchange.body
        for read in self.form, self.json:
            try:
                return read()
            except Refusal:
                pass
        return self.body.decode(errors="replace")


class Reply:
    """The body is a text, bytes, or anything else as JSON. One that takes seconds is sent piece by piece."""

    def __init__(self, body=b"", status=200, headers=None, seconds=0):
        self.seconds = seconds
        self.body = body
        self.status = status
        self.headers = headers or {}

    def content(self):
        if isinstance(self.body, bytes):
            return self.body
        return (self.body if isinstance(self.body, str) else json.dumps(self.body, ensure_ascii=False)).encode()


def success(data):
    return Reply({"status": "success", "data": data})


class Refusal(Exception):
    """What a person may read is there in Chinese too."""

    def __init__(self, status, message, chinese=None):
        super().__init__(message)
        self._status = status
        self._message = message
        self._chinese = chinese or message

    def reply(self, request):
        is_chinese = request.headers.get("accept-language", "").startswith("zh")
        return Reply({"status": "fail", "message": self._chinese if is_chinese else self._message}, self._status)


class Routes:
    """A service: functions (backend, request) → Reply by method and path. One with "/" at its end takes all below."""

    def __init__(self, *parts):
        self._answers = {place: answer for part in parts for place, answer in part._answers.items()}

    def at(self, method, path):
        def keep(answer):
            self._answers[method, path] = answer
            return answer

        return keep

    def reply(self, backend, request):
        method = "GET" if request.method == "HEAD" else request.method
        folder = request.path[: request.path.rfind("/") + 1]
        answer = self._answers.get((method, request.path)) or self._answers.get((method, folder))
        if not answer:
            return Refusal(404, "Not found").reply(request)
        try:
            with backend.memory:
                return answer(backend, request)
        except Refusal as refusal:
            return refusal.reply(request)

"""The support chat's page: another company's, so it knows nobody but those who bring a token. A conversation belongs to
its token."""
import json
import time

from service import Refusal, Reply, Routes, success

routes = Routes()

GREETING = "Hello! How can we help you?"

PAGE = """<!doctype html>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Chat</title>
<style>
  body { margin: 0; height: 100vh; display: flex; flex-direction: column; font: 14px sans-serif; color: #1b1f24;
         background: white }
  #lines { flex: 1; overflow-y: auto; padding: 16px }
  #lines p { width: fit-content; max-width: 70%; margin: 0 0 10px; padding: 10px 14px; border-radius: 14px;
             background: #eef1f5; white-space: pre-wrap }
  #lines p.user { margin-left: auto; background: #cfe6ff }
  #facts { margin: 0; padding: 8px 16px; max-height: 60px; overflow-y: auto; font-size: 12px; color: #667 }
  form { display: flex; gap: 8px; padding: 12px 16px; border-top: 1px solid #dde }
  input { flex: 1; padding: 10px; font: inherit }
</style>
<div id="lines"></div>
<p id="facts"></p>
<form><input id="text" aria-label="Message" autofocus><button>Send</button>
  <a href="https://help.tarsil.test/">Help centre</a>
  <input id="picture" type="file" accept="image/*" aria-label="Picture"></form>
<script>
  const chat = CONVERSATION;
  const handlers = {};
  const tell = (event, value) => (handlers[event] ?? []).forEach(handler => handler(value));
  const keep = () => fetch("/chat/keep" + location.search, { method: "POST", body: JSON.stringify(chat) });

  function show() {
    lines.replaceChildren(...chat.messages.map(({ from, content }) =>
      Object.assign(document.createElement("p"), { className: from, textContent: content })));
    lines.scrollTop = lines.scrollHeight;
    facts.textContent = [chat.email, ...chat.data.map(pair => pair.join(": "))].filter(Boolean).join(" · ");
  }
  function send(content) {
    const message = { from: "user", type: "text", content };
    chat.messages.push(message);
    show();
    keep();
    tell("message:sent", message);
  }
  function push([verb, name, value]) {
    if (verb === "on") (handlers[name] ??= []).push(value);
    if (name === "user:email") chat.email = value[0];
    if (name === "session:data")
      chat.data = [...new Map([...chat.data, ...value[0]])];
    if (name === "message:send") send(value[1]);
    if (verb === "set") {
      show();
      keep();
    }
  }
  document.forms[0].onsubmit = event => {
    event.preventDefault();
    if (text.value) send(text.value);
    text.value = "";
  };
  picture.onchange = () => send(`${picture.files[0].name}, ${picture.files[0].size} bytes`);
  show();
  setTimeout(() => {
    window.$crisp = {
      push,
      get: (name, key) => name === "session:identifier" ? chat.id : new Map(chat.data).get(key)
    };
    tell("session:loaded");
  }, 1000);
</script>
"""


def conversation(backend, request):
    """A new one for a new token, and for everybody without one."""
    token = request.query.get("token_id")
    new = {"id": f"session_{time.time_ns()}", "email": None, "data": [],
           "messages": [{"from": "operator", "type": "text", "content": GREETING}]}
    return backend.memory.setdefault("chats", {}).setdefault(token, new) if token else new


@routes.at("GET", "/chat/embed/")
def page(backend, request):
    if "website_id" not in request.query:
        raise Refusal(404, "Not found")
    text = json.dumps(conversation(backend, request), ensure_ascii=False).replace("</", "<\\/")
    return Reply(PAGE.replace("CONVERSATION", text), headers={"Content-Type": "text/html; charset=utf-8"})


@routes.at("POST", "/chat/keep")
def keep(backend, request):
    if "token_id" in request.query:
        conversation(backend, request).update(request.json())
    return success(True)

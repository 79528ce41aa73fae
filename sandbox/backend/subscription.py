"""What a subscription brings: the document with its nodes, and what the backend knows of these."""
from pathlib import Path

from accounts import OWN_MEMBERS
from service import Refusal, Reply

DOCUMENT = (Path(__file__).parent / "subscription.yaml").read_text(encoding="utf-8")


def document(backend):
    """Who puts a "subscription.yaml" of his own into the directory of the run tries his own nodes."""
    own = backend.directory / "subscription.yaml"
    return own.read_text(encoding="utf-8") if own.exists() else DOCUMENT

# The server of a node in the document.
CAMPUS_SERVER = "hk1.nodes.tarsil.invalid"


def node(number, name, region, rate=1, online=1):
    return {"id": number, "name": name, "type": "trojan", "rate": str(rate), "tags": [region], "is_online": online}


# As an operator's list differs from his document: a name is written otherwise, and one node (伦敦 01) is missing.
NODES = [
    node(1, "香港 01", "HK"),
    node(2, "🇭🇰 香港-02", "HK"),
    node(3, "台湾 01", "TW"),
    node(4, "东京 01", "JP", rate=1.5),
    node(5, "东京 02", "JP", rate=1.5, online=0),
    node(6, "新加坡 01", "SG"),
    node(7, "洛杉矶 01", "US", rate=2),
    node(8, "法兰克福 01", "DE"),
]


def summary(backend, account):
    members = {name: value for name, value in account.items() if name not in OWN_MEMBERS}
    return {"subscribe_url": backend.address("apiA") + "/sub/" + account["subscription_key"]} | members


def download(backend, request):
    account = backend.accounts.find_by("subscription_key", request.path.removeprefix("/sub/"))
    if not account:
        raise Refusal(404, "Unknown subscription")
    usage = {"upload": account["u"], "download": account["d"], "total": account["transfer_enable"],
             "expire": account["expired_at"]}
    return Reply(document(backend), headers={
        "Content-Type": "text/yaml; charset=utf-8",
        "Subscription-Userinfo": "; ".join(f"{name}={value}" for name, value in usage.items()),
        "Content-Disposition": "attachment; filename*=UTF-8''My%20Sub",
    })

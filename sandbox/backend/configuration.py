"""The remote configuration: where the program finds the API hosts, and the gateway's public keys."""
import json

import deployment
import envelope
import gateway
import subscription
from service import Reply, Routes
from switches import merged

routes = Routes()


@routes.at("GET", "/ConFigOss4.json")
def remote_configuration(backend, request):
    return Reply(envelope.seal(payload(backend), backend.keys))


def payload(backend):
    usual = {
        "Authentication": "Tarsil",
        "hosts": [backend.address("apiA"), backend.address("apiB")],
        "InviteLink": "https://tarsil.test/#/register?code=",
        "UpdateUrl": deployment.filled("https://localhost:{updateA}/tarsilupdate.json", backend),
        "subscriptionV2": gateway.public_settings(backend.keys),
        "campusHostsByOperator": {"telecom": ["203.0.113.7 " + subscription.CAMPUS_SERVER],
                                  "unicom": ["203.0.113.8 " + subscription.CAMPUS_SERVER]},
        "cfOptimize": {"candidateIps": ["127.0.0.1", "127.0.0.2"],
                       "targets": [{"domain": "edge.tarsil.test", "port": backend.ports["edge"].number}]},
    }
    changes = json.dumps(backend.switches.read().get("config", {}))
    return merged(usual, json.loads(deployment.filled(changes, backend)))


def write_emergency_copy(backend):
    """For the day on which no source answers."""
    folder = backend.directory / "assets" / "config"
    folder.mkdir(parents=True, exist_ok=True)
    copy = envelope.seal(payload(backend), backend.keys)
    (folder / "ConFigOss4.emergency.json").write_text(json.dumps(copy), encoding="utf-8")

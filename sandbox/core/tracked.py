"""What the program is told of a connection through the port."""
import datetime
import uuid

from rules import address_of


def request_event(client, host, port, rule, payload, chains):
    is_name = address_of(host) is None
    metadata = {
        "uid": 0,
        "network": "tcp",
        "sourceIP": client[0],
        "sourcePort": str(client[1]),
        "destinationIP": "" if is_name else host,
        "destinationPort": str(port),
        "host": host if is_name else "",
        "dnsMode": "normal",
        "process": "",
        "processPath": "",
        "remoteDestination": "",
        "sourceGeoIP": [],
        "destinationGeoIP": [],
        "destinationIPASN": "",
        "sourceIPASN": "",
        "specialRules": "",
        "specialProxy": "",
    }
    return {
        "id": str(uuid.uuid4()),
        "upload": 0,
        "download": 0,
        "start": datetime.datetime.now(datetime.timezone.utc).isoformat(),
        "metadata": metadata,
        "chains": chains,
        "rule": rule,
        "rulePayload": payload,
        "downloadSpeed": 0,
        "uploadSpeed": 0,
    }

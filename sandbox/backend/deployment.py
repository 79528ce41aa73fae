"""deployment.json of the run: the one beside this folder, with what this start opened and made."""
import os
import re
from pathlib import Path

import keys


def write(backend):
    template = (Path(__file__).parent.parent / "deployment.json").read_text(encoding="utf-8")
    beside = backend.directory / "deployment.new"
    beside.write_text(filled(template, backend), encoding="utf-8")
    os.replace(beside, backend.directory / "deployment.json")


def filled(text, backend):
    """Puts ports and keys in the place of their names: "https://localhost:{secureA}"."""
    values = {name: port.number for name, port in backend.ports.items()}
    values["contentKey"] = backend.keys["content"]
    values["verificationKey"] = keys.to_text(keys.public_bytes(keys.signing_key(backend.keys["configSigning"])))
    return re.sub(r"\{(\w+)\}", lambda name: str(values[name[1]]), text)

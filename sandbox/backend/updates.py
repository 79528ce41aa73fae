"""The manifest of new versions, and their packages."""
import hashlib

import envelope
from service import Reply, Routes

routes = Routes()

# Random enough for a digest, and large enough to see it come.
PACKAGE = hashlib.shake_128(b"").digest(1 << 22)
NOTES = """
<h2>Faster and calmer</h2>
<ul><li>Connects in half the time.</li><li>Finds the best node by itself.</li></ul>
<p>All changes stand on <a href="/notes/99.0.0">our page</a>.</p>
"""


@routes.at("GET", "/tarsilupdate.json")
def manifest(backend, request):
    package = {"enabled": True, "version": "99.0.0", "downloadUrl": "/files/Tarsil-99.0.0.pkg",
               "title": "Tarsil Accelerator 99", "releaseNotesHtml": NOTES,
               "sha256": hashlib.sha256(PACKAGE).hexdigest()}
    document = {"Authentication": "Tarsil", "format": "tarsil-update", "schemaVersion": 1,
                "packages": {"macos-x64": package, "macos-arm64": package}}
    return Reply(envelope.seal(document, backend.keys))


@routes.at("GET", "/files/Tarsil-99.0.0.pkg")
def package(backend, request):
    return Reply(PACKAGE, headers={"Content-Type": "application/octet-stream"}, seconds=5)

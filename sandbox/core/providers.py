"""Lists of nodes that a document only names: fetched from an address, or read from a file in the home directory."""
import datetime
import os
import urllib.parse

import yaml_reader
from document import entries
from switches import real_address


class Provider:
    def __init__(self, name, settings, home):
        self.name = name
        self._url = settings.get("url") if settings.get("type") == "http" else None
        home = os.path.realpath(home)
        self._path = os.path.realpath(os.path.join(home, settings.get("path") or f"providers/{name}"))
        if os.path.commonpath([home, self._path]) != home:
            raise yaml_reader.Fault(f'The provider "{name}" has its file outside the home directory')
        self._usage = None
        self._nodes = []

    def load(self):
        """Answers the nodes. May wait for the network."""
        if self._url and not os.path.exists(self._path):
            self._fetch()
        content = yaml_reader.read(self._path)
        nodes = entries(content, "proxies") if isinstance(content, dict) else []
        self._nodes = [node for node in nodes if isinstance(node, dict) and isinstance(node.get("name"), str)]
        return self._nodes

    def _fetch(self):
        import urllib.request

        url = urllib.parse.urlsplit(self._url)
        if url.scheme not in ("http", "https"):
            raise yaml_reader.Fault(f'The provider "{self.name}" has no web address')
        host, port = real_address(url.hostname, url.port or (443 if url.scheme == "https" else 80))
        request = urllib.request.Request(url._replace(netloc=f"{host}:{port}").geturl(), headers={"Host": url.netloc})
        direct = urllib.request.build_opener(urllib.request.ProxyHandler({}))
        with direct.open(request, timeout=10) as answer:
            content = answer.read()
            usage = answer.headers.get("subscription-userinfo", "")
        pairs = [part.strip().split("=") for part in usage.split(";") if "=" in part]
        self._usage = {key.capitalize(): int(value) for key, value in pairs}
        os.makedirs(os.path.dirname(self._path), exist_ok=True)
        with open(self._path, "wb") as file:
            file.write(content)

    def describe(self):
        updated = os.path.getmtime(self._path) if os.path.exists(self._path) else 0
        return {
            "name": self.name,
            "type": "Proxy",
            "path": self._path,
            "count": len(self._nodes),
            "vehicle-type": "HTTP" if self._url else "File",
            "update-at": datetime.datetime.fromtimestamp(updated, datetime.timezone.utc).isoformat(),
            **({"subscription-info": self._usage} if self._usage else {}),
        }

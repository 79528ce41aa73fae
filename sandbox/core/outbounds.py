"""The groups and nodes of a document, and which node a group leads to."""
import asyncio
import math

from document import GROUP_TYPES, entries
from switches import Latencies


class Outbounds:
    """`selected` maps groups to the members chosen for them; what the document lacks is passed over."""

    def __init__(self, document, selected):
        self.nodes = {node["name"]: node for node in entries(document, "proxies")}
        groups = {group["name"]: group for group in entries(document, "proxy-groups")}
        providers = [*entries(document, "proxy-providers", dict)]
        everything = {"type": "select", "proxies": [*groups, *self.nodes], "use": providers}
        self.groups = {
            name: {**group, "type": GROUP_TYPES[group["type"]], "proxies": list(entries(group, "proxies"))}
            for name, group in {"GLOBAL": everything, **groups}.items()
        }
        self._chosen = dict(selected)

    def add_provided(self, provider, nodes):
        """Takes in the nodes of a provider, also as members of the groups that use it."""
        taken = self.nodes.keys() | self.groups.keys()
        new = {node["name"]: node for node in nodes if node["name"] not in taken}
        self.nodes |= new
        for group in self.groups.values():
            if provider in entries(group, "use"):
                group["proxies"] += new

    def choose(self, group, member):
        """Answers why not, or "". Without a member an automatic group chooses by latency again."""
        if group not in self.groups:
            return f'There is no group "{group}"'
        if not member and self.groups[group]["type"] != "Selector":
            self._chosen.pop(group, None)
        elif member not in self.groups[group]["proxies"]:
            return f'The group "{group}" has no member "{member}"'
        else:
            self._chosen[group] = member
        return ""

    def _now(self, name, latencies):
        """The member that a group stands for, "" if it has none."""
        group = self.groups[name]
        members = group["proxies"]
        if self._chosen.get(name) in members:
            return self._chosen[name]
        if group["type"] == "Selector" or not members:
            return next(iter(members), "")

        def latency(member):
            measured = self._latency(member, latencies)
            return math.inf if measured < 0 else measured

        if group["type"] == "Fallback":
            return next((member for member in members if latency(member) < math.inf), members[0])
        return min(members, key=latency)

    def _latency(self, name, latencies):
        """That of the node which a target leads to."""
        while name in self.groups:
            name = self._now(name, latencies) or "DIRECT"
        return latencies[name] if name in self.nodes or name == "DIRECT" else -1

    def chain(self, target):
        """The node that a target leads to, what that node itself is dialled through, then the groups on the way."""
        latencies = Latencies()
        seen = set()  # a node may be dialled through the group in which it was chosen

        def follow(name):
            groups = []
            while name in self.groups and name not in seen:
                seen.add(name)
                groups.insert(0, name)
                name = self._now(name, latencies) or "DIRECT"
            if name in seen:
                return groups
            seen.add(name)
            dialer = self.nodes.get(name, {}).get("dialer-proxy")
            return [name, *(follow(dialer) if dialer else []), *groups]

        return follow(target)

    def describe(self):
        """All groups and nodes as the program shows them."""
        latencies = Latencies()
        proxies = {
            name: {
                "name": name,
                "type": group["type"],
                "all": group["proxies"],
                "now": self._now(name, latencies),
                "hidden": bool(group.get("hidden")),
                "testUrl": group.get("url"),
                "icon": group.get("icon") or "",
            }
            for name, group in self.groups.items()
        }
        proxies |= {name: {"name": name, "type": str(node.get("type"))} for name, node in self.nodes.items()}
        proxies |= {name: {"name": name, "type": name.capitalize()} for name in ("DIRECT", "REJECT")}
        return {"proxies": proxies, "all": list(proxies)}

    async def measure(self, name, url, timeout):
        """Tests the node that a target leads to, and takes as long as that test."""
        latency = self._latency(name, Latencies())
        await asyncio.sleep(max(0, min(latency, timeout)) / 1000)
        successful = 0 < latency <= timeout
        return {"name": name, "url": url, "value": latency if successful else 0, "successful": successful}

    def health_checks(self, url):
        """Member and address of each test that automatic groups make."""
        automatic = [group for group in self.groups.values() if group["type"] != "Selector"]
        return dict.fromkeys((member, group.get("url") or url) for group in automatic for member in group["proxies"])

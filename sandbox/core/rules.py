"""The lines under "rules": the first one that fits says where a connection goes."""
import ipaddress

# Their value may hold commas, so the target is the last part.
TARGET_LAST = {"NOT", "OR", "AND", "DOMAIN-REGEX", "PROCESS-NAME-REGEX", "PROCESS-PATH-REGEX"}


def _parts(line):
    parts = [part.strip() for part in line.split(",")]
    return parts[0].upper(), parts


def target_of(line):
    """Where a rule leads, "" if it says nothing, and None for one that leads to other rules."""
    kind, parts = _parts(line)
    if kind == "SUB-RULE":
        return None
    place = 1 if kind == "MATCH" else len(parts) - 1 if kind in TARGET_LAST else 2
    return parts[place] if 0 < place < len(parts) else ""


def rule_set_of(line):
    """The rule set that a rule with a target names, None for other rules."""
    kind, parts = _parts(line)
    return parts[1] if kind == "RULE-SET" else None


def is_sound(line):
    """Whether the core understands what the rule matches."""
    kind, parts = _parts(line)
    return kind != "IP-CIDR" or _network(parts[1]) is not None


def with_inline_sets(lines, providers):
    """The lines, with those of inline rule sets in place of the rules that name them."""
    for line in lines:
        kind, parts = _parts(line)
        provider = providers.get(parts[1], {}) if kind == "RULE-SET" else {}
        if provider.get("type") == "inline":
            yield from (f"{rule},{parts[2]}" for rule in provider["payload"])
        else:
            yield line


def _network(value):
    try:
        return ipaddress.ip_network(value, strict=False)
    except ValueError:
        return None


def address_of(host):
    """None for a name."""
    try:
        return ipaddress.ip_address(host)
    except ValueError:
        return None


def _in_network(value):
    network = _network(value)
    return lambda host, address, port: address is not None and address in network


# From a rule's value to a test of host, address (None for a name) and port. Rules of other types are passed over.
TESTS = {
    "DOMAIN-KEYWORD": lambda value: lambda host, address, port: address is None and value.lower() in host,
    "IP-CIDR": _in_network,
    "DST-PORT": lambda value: lambda host, address, port: str(port) == value,
    "MATCH": lambda value: lambda host, address, port: True,
}


class Rules:
    """Finds the rule for a connection. Names are looked up, since there may be tens of thousands."""

    def __init__(self, lines):
        self._rules = []  # type, value, target
        self._names = {"DOMAIN": {}, "DOMAIN-SUFFIX": {}}  # from a name to the place of its first rule
        self._tests = []  # place, test
        for line in lines:
            kind, parts = _parts(line)
            if "src" in parts[3:]:  # it asks where the connection comes from
                continue
            value = parts[1] if kind != "MATCH" else ""
            place = len(self._rules)
            if kind in self._names:
                self._names[kind].setdefault(value.lower(), place)
            elif kind in TESTS:
                self._tests.append((place, TESTS[kind](value)))
            else:
                continue
            self._rules.append((kind, value, target_of(line)))

    def find(self, host, port):
        """Type, value and target of the first rule that fits, or None."""
        host = host.lower().rstrip(".")
        address = address_of(host)
        first = len(self._rules)
        if address is None:
            first = min(first, self._names["DOMAIN"].get(host, first))
            labels = host.split(".")
            for start in range(len(labels)):
                first = min(first, self._names["DOMAIN-SUFFIX"].get(".".join(labels[start:]), first))
        for place, test in self._tests:
            if place > first:
                break
            if test(host, address, port):
                first = place
                break
        return self._rules[first] if first < len(self._rules) else None

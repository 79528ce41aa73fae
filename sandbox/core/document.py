"""The configuration document: its groups, nodes and rules, and what is wrong with it."""
import graphlib

import rules
import yaml_reader
from yaml_reader import Fault

GROUP_TYPES = {
    "select": "Selector",
    "url-test": "URLTest",
    "fallback": "Fallback",
    "load-balance": "LoadBalance",
    "relay": "Relay",
}
MEMBERS_EVERYWHERE = {"DIRECT", "REJECT", "REJECT-DROP", "COMPATIBLE", "PASS", "PASS-RULE"}
BUILT_IN_TARGETS = MEMBERS_EVERYWHERE | {"GLOBAL"}


def read_checked(path):
    """The document as a map, None for an empty file. Fails with its first fault."""
    document = yaml_reader.read(path)
    if document is not None:
        check(document)
    return document


def entries(document, key, kind=list):
    """A section that may be missing."""
    section = document.get(key)
    if section is None:
        return kind()
    if not isinstance(section, kind):
        raise Fault(f'"{key}" is no {"list" if kind is list else "map"}')
    return section


def check(document):
    if not isinstance(document, dict):
        raise Fault("The configuration is no map")
    if document.get("proxies") is None and document.get("proxy-providers") is None:
        raise Fault('The configuration has neither "proxies" nor "proxy-providers"')

    nodes = _complete_entries(document, "proxies", ("name", "type", "server", "port"))
    groups = _complete_entries(document, "proxy-groups", ("name", "type"))
    providers = entries(document, "proxy-providers", dict)
    for name in providers:
        entries(providers, name, dict)

    targets = set(BUILT_IN_TARGETS)
    for entry in nodes + groups:
        if entry["name"] in targets:
            raise Fault(f'The name "{entry["name"]}" is used twice')
        targets.add(entry["name"])

    _check_groups(groups, targets - {"GLOBAL"}, providers)
    rule_sets = {None, *entries(document, "rule-providers", dict)}
    _check_filter(entries(document, "dns", dict), rule_sets)
    for line in entries(document, "rules"):
        target = rules.target_of(str(line))
        if target is not None and target not in targets:
            raise Fault(f'The rule "{line}" has the unknown target "{target}"')
        if rules.rule_set_of(str(line)) not in rule_sets:
            raise Fault(f'The rule "{line}" names an unknown rule set')
        if not rules.is_sound(str(line)):
            raise Fault(f'The rule "{line}" has an invalid payload')


def _complete_entries(document, key, wanted):
    for number, entry in enumerate(entries(document, key), 1):
        for member in wanted:
            if not isinstance(entry, dict) or entry.get(member) in (None, ""):
                raise Fault(f'Entry {number} of "{key}" has no {member}')
        if not isinstance(entry["name"], str):
            raise Fault(f'The name {entry["name"]} is no text')
    return entries(document, key)


def _check_filter(dns, rule_sets):
    for entry in entries(dns, "fake-ip-filter"):
        kind, _, names = str(entry).partition(":")
        if kind.lower() == "rule-set" and not rule_sets.issuperset(names.split(",")):
            raise Fault(f'The filter "{entry}" names an unknown rule set')


def _check_groups(groups, targets, providers):
    for group in groups:
        if str(group["type"]) not in GROUP_TYPES:
            raise Fault(f'The group "{group["name"]}" has the unknown type "{group["type"]}"')
        for key, known in (("proxies", targets), ("use", providers)):
            for member in entries(group, key):
                if not isinstance(member, str) or member not in known:
                    raise Fault(f'The group "{group["name"]}" has the unknown member "{member}"')
    try:
        graphlib.TopologicalSorter({group["name"]: entries(group, "proxies") for group in groups}).prepare()
    except graphlib.CycleError as error:
        raise Fault(f'Groups lead in a circle: {", ".join(error.args[1])}') from error

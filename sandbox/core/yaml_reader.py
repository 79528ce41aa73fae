"""Reads YAML as the configuration document has it: only a few words mean more than text."""
import functools
import re


class Fault(Exception):
    """Why a document can't be used, for the user to read."""


WORDS = {"true": True, "false": False, "null": None, "~": None, "": None}
NUMBER = re.compile(r"-?(?:0|[1-9][0-9]*)(\.[0-9]+)?")


def _plain(text):
    """An unquoted value. The usual reader makes more than text of "on", "0123" and "12:30" too."""
    if text in WORDS:
        return WORDS[text]
    number = NUMBER.fullmatch(text)
    if not number:
        return text
    return float(text) if number[1] else int(text)


def read(path):
    """What the file holds, with all keys as texts and in their order; None for an empty one."""
    try:
        with open(path, "rb") as file:
            return parse(file.read())
    except OSError as error:
        raise Fault(f"{path} can't be read: {error.strerror}") from error


@functools.lru_cache(maxsize=1)  # a document is checked first and then asked for, and a large one takes seconds
def parse(text):
    import yaml  # takes its time, and the core starts without a document

    class Loader(yaml.CSafeLoader):
        def resolve(self, kind, value, implicit):
            return "plain" if kind is yaml.ScalarNode and implicit[0] else "quoted"

    built = {}  # an anchored part is the same wherever it is named

    def build(node):
        if isinstance(node, yaml.ScalarNode):
            return _plain(node.value) if node.tag == "plain" else node.value
        if id(node) not in built:
            built[id(node)] = build_map(node) if isinstance(node, yaml.MappingNode) else [build(n) for n in node.value]
        return built[id(node)]

    def build_map(node):
        merged, own = {}, {}
        for key, value in node.value:
            if key.value == "<<" and key.tag == "plain":
                for part in value.value if isinstance(value, yaml.SequenceNode) else [value]:
                    merged = {**build(part), **merged}
            elif not isinstance(key, yaml.ScalarNode):
                raise Fault(f"Line {key.start_mark.line + 1}: a key is no text")
            elif key.value in own:
                raise Fault(f'Line {key.start_mark.line + 1}: "{key.value}" stands twice')
            else:
                own[key.value] = build(value)
        return {**merged, **own}

    loader = Loader(text)
    try:
        node = loader.get_single_node()
        return None if node is None else build(node)
    except yaml.YAMLError as error:
        raise Fault(str(error)) from error
    except (RecursionError, TypeError) as error:
        raise Fault("A part holds itself, or << names no map") from error
    finally:
        loader.dispose()

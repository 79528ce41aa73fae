#!/usr/bin/python3
"""Reads a JSON list of YAML texts and writes what they hold as a JSON list, with all keys in their order.

In the place of a text that can't be read stands the reason.
"""
import json
import sys

import yaml


class Loader(yaml.CSafeLoader):
    """Refuses a key that stands twice in a map, as the core does."""

    def construct_mapping(self, node, deep=False):
        mapping = super().construct_mapping(node, deep)
        if len(mapping) < len(node.value):
            raise yaml.YAMLError(f"a key stands twice: {[key.value for key, _ in node.value]}")
        return mapping


def expect_texts_as_keys(value):
    """JSON would turn a key that was read as a number or a truth value into a text."""
    if isinstance(value, dict):
        if not all(isinstance(key, str) for key in value):
            raise yaml.YAMLError(f"keys that are no texts: {list(value)}")
        value = list(value.values())
    if isinstance(value, list):
        for part in value:
            expect_texts_as_keys(part)


def read(text):
    try:
        value = yaml.load(text, Loader)
        expect_texts_as_keys(value)
        return value
    except yaml.YAMLError as error:
        return str(error)


json.dump([read(text) for text in json.load(sys.stdin.buffer)], sys.stdout)

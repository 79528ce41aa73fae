#!/usr/bin/python3
"""Reads a JSON list of YAML texts and writes what they hold as a JSON list, with all keys in their order.

In the place of a text that can't be read stands the reason.
"""
import json
import sys

import yaml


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
        value = yaml.load(text, yaml.CSafeLoader)
        expect_texts_as_keys(value)
        return value
    except yaml.YAMLError as error:
        return str(error)


json.dump([read(text) for text in json.load(sys.stdin.buffer)], sys.stdout)

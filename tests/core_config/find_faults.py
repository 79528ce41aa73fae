#!/usr/bin/python3
"""Reads a JSON list of documents and writes the first fault that the sandbox's core finds in each, "" for none."""
import json
import pathlib
import sys

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[2] / "sandbox" / "core"))

import document
import yaml_reader


def fault_of(text):
    try:
        document.check(yaml_reader.parse(text))
        return ""
    except yaml_reader.Fault as fault:
        return str(fault)


json.dump([fault_of(text) for text in json.load(sys.stdin.buffer)], sys.stdout)

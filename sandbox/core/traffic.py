"""Counts the bytes that pass the port."""
import time
from collections import Counter


def _tenth():
    return int(time.monotonic() * 10)


def _sum(sizes, without_direct):
    """Sizes are held by direction and by whether they went without a node."""
    return {way: sizes[way, False] + (0 if without_direct else sizes[way, True]) for way in ("up", "down")}


class Traffic:
    def __init__(self):
        self._last_second = [(0, Counter())] * 10  # tenths of a second, each with its number
        self.reset()

    def reset(self):
        self._total = Counter()

    def add(self, way, size, direct):
        now = _tenth()
        if self._last_second[now % 10][0] != now:
            self._last_second[now % 10] = (now, Counter())
        self._last_second[now % 10][1][way, direct] += size
        self._total[way, direct] += size

    def total(self, without_direct):
        return _sum(self._total, without_direct)

    def rate(self, without_direct):
        oldest = _tenth() - 10
        return _sum(sum((sizes for tenth, sizes in self._last_second if tenth > oldest), Counter()), without_direct)

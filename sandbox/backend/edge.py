"""The network that the address search measures: its ranges, latencies and downloads."""
from service import Routes

routes = Routes()

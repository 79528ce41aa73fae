"""Support tickets, as the account API serves them."""
from service import Routes

routes = Routes()

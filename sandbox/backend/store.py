"""The partner's store."""
from service import Routes

routes = Routes()

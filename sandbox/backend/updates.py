"""The manifest of new versions, and their packages."""
from service import Routes

routes = Routes()

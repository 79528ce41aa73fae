"""The support chat's page."""
from service import Routes

routes = Routes()

"""What the operator has to say, as the account API serves it."""
from service import Routes

routes = Routes()

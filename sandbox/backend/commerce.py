"""Plans, orders and how they are paid, traffic and invitations, as the account API serves them."""
from service import Routes

routes = Routes()

"""What the plain sign-in and the gateway's have in common: who may, and what is kept of it."""
import limits
import login_addresses


def reason_against(backend, account, password):
    """The gateway's code for it. Without one the login counts."""
    if not account:
        return "invalid_credentials"
    wrong_passwords = f"password {account['email']}"
    if login_addresses.is_blocked(backend, account):
        return "ip_blocked"
    if limits.is_reached(backend.memory, wrong_passwords):
        return "rate_limited"
    if account["password"] != password:
        limits.count(backend.memory, wrong_passwords)
        return "invalid_credentials"
    login_addresses.count_login(backend, account)
    return None

"""The sandbox's authority, made anew at each start, and a certificate of nobody's."""
import base64
import datetime
import hashlib
import ipaddress
import os
import ssl

from cryptography import x509
from cryptography.hazmat.primitives import hashes
from cryptography.hazmat.primitives.asymmetric import ec
from cryptography.hazmat.primitives.serialization import Encoding, NoEncryption, PrivateFormat, PublicFormat

NAMES = [x509.DNSName("localhost"), x509.DNSName("edge.tarsil.test"),
         x509.IPAddress(ipaddress.ip_address("127.0.0.1")), x509.IPAddress(ipaddress.ip_address("127.0.0.2"))]


def make(directory):
    """TLS settings with a certificate of the authority, whose own stands in authority.pem, and with one of nobody's.

    The web view knows no further authorities, but the hash of a key that it shall trust: authority.sha256."""
    authority_key = ec.generate_private_key(ec.SECP256R1())
    authority = certificate("Tarsil sandbox authority", authority_key, authority_key, "Tarsil sandbox authority")
    (directory / "authority.pem").write_bytes(authority.public_bytes(Encoding.PEM))
    public = authority_key.public_key().public_bytes(Encoding.DER, PublicFormat.SubjectPublicKeyInfo)
    (directory / "authority.sha256").write_bytes(base64.b64encode(hashlib.sha256(public).digest()))
    key = ec.generate_private_key(ec.SECP256R1())
    own = certificate("Tarsil sandbox", key, authority_key, "Tarsil sandbox authority")
    foreign = certificate("Nobody", key, key, "Nobody")
    return tls(directory, key, own, authority), tls(directory, key, foreign)


def certificate(name, key, issuer_key, issuer_name):
    is_authority = key is issuer_key
    now = datetime.datetime.utcnow()
    builder = (
        x509.CertificateBuilder()
        .subject_name(common_name(name))
        .issuer_name(common_name(issuer_name))
        .public_key(key.public_key())
        .serial_number(x509.random_serial_number())
        .not_valid_before(now - datetime.timedelta(days=1))
        .not_valid_after(now + datetime.timedelta(days=365))
        .add_extension(x509.BasicConstraints(ca=is_authority, path_length=None), critical=True)
        .add_extension(x509.SubjectAlternativeName(NAMES), critical=False)
        .add_extension(x509.ExtendedKeyUsage([x509.ExtendedKeyUsageOID.SERVER_AUTH]), critical=False)
    )
    return builder.sign(issuer_key, hashes.SHA256())


def common_name(text):
    return x509.Name([x509.NameAttribute(x509.NameOID.COMMON_NAME, text)])


def tls(directory, key, *chain):
    """OpenSSL takes certificates from files only."""
    file = directory / "backend-certificate.pem"
    with open(os.open(file, os.O_CREAT | os.O_TRUNC | os.O_WRONLY, 0o600), "wb") as pem:
        pem.write(key.private_bytes(Encoding.PEM, PrivateFormat.PKCS8, NoEncryption()))
        for certificate in chain:
            pem.write(certificate.public_bytes(Encoding.PEM))
    settings = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
    settings.load_cert_chain(file)
    file.unlink()
    return settings

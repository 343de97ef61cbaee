import os
import smtplib
import ssl
from email.message import EmailMessage


def connect(host, port, needs_tls):
    context = ssl.create_default_context()
    if port == 465:
        return smtplib.SMTP_SSL(host, port, timeout=30, context=context)
    server = smtplib.SMTP(host, port, timeout=30)
    server.ehlo()
    if needs_tls or server.has_extn("starttls"):
        server.starttls(context=context)
    return server


def send_reset_link(address, token):
    host, user = os.getenv("SMTP_HOST"), os.getenv("SMTP_USER")
    page = os.getenv("RESET_PASSWORD_URL") or "<%app.resetPage%>"
    mail = EmailMessage()
    mail["From"] = os.getenv("MAIL_FROM") or "noreply@localhost"
    mail["To"] = address
    mail["Subject"] = " ".join("Reset your password for <%app.name|python%>".split())
    mail.set_content(f"To choose a new password, open this link within an hour:\n\n{page}?token={token}\n\nIf you didn't request this, ignore this email.\n")
    with connect(host, int(os.getenv("SMTP_PORT") or 587), needs_tls=bool(user)) as server:
        if user:
            server.login(user, os.getenv("SMTP_PASSWORD", ""))
        server.send_message(mail, to_addrs=[address])


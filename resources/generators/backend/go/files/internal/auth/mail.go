package auth

import (
	"mime"
	"net"
	"net/smtp"
	"os"
	"strings"
	"time"

	"<%app.goModule%>/internal/config"
)

// sendResetLink uses TLS if the mail server supports it. Without TLS, it never sends the password to another computer.
func sendResetLink(address, token string) error {
	host := os.Getenv("SMTP_HOST")
	var login smtp.Auth
	if user := os.Getenv("SMTP_USER"); user != "" {
		login = smtp.PlainAuth("", user, os.Getenv("SMTP_PASSWORD"), host)
	}
	from := config.Get("MAIL_FROM", "noreply@localhost")
	lines := []string{
		"From: " + from,
		"To: " + address,
		"Date: " + time.Now().Format(time.RFC1123Z),
		"Subject: " + mime.QEncoding.Encode("utf-8", "Reset your password for <%app.name|json%>"),
		"",
		"To choose a new password, open this link within an hour:",
		"",
		config.Get("RESET_PASSWORD_URL", "<%app.resetPage%>") + "?token=" + token,
		"",
		"If you didn't request this, ignore this email.",
	}
	server := net.JoinHostPort(host, config.Get("SMTP_PORT", "587"))
	return smtp.SendMail(server, login, from, []string{address}, []byte(strings.Join(lines, "\r\n")))
}


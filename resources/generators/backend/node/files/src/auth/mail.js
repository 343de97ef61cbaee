const nodemailer = require('nodemailer');

async function sendResetLink(address, token) {
  const { SMTP_HOST, SMTP_PORT, SMTP_USER, SMTP_PASSWORD, MAIL_FROM, RESET_PASSWORD_URL } = process.env;
  const port = Number(SMTP_PORT || 587);
  const login = SMTP_USER && { auth: { user: SMTP_USER, pass: SMTP_PASSWORD }, requireTLS: true };
  const link = `${RESET_PASSWORD_URL || '<%app.resetPage%>'}?token=${token}`;
  await nodemailer.createTransport({ host: SMTP_HOST, port, secure: port === 465, ...login }).sendMail({
    from: MAIL_FROM || 'noreply@localhost',
    to: { name: '', address },
    subject: 'Reset your password for <%app.name|js%>',
    text: `To choose a new password, open this link within an hour:\n\n${link}\n\nIf you didn't request this, ignore this email.\n`,
  });
}

module.exports = { sendResetLink };


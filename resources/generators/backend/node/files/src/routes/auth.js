const express = require('express');
const { TEXT, ensure, publicUser, register } = require('../auth/accounts');
const sessions = require('../auth/sessions');
const { authenticate, requireAdmin } = require('../middleware/auth');
const { validate } = require('../utils/validation');

const PASSWORD = { type: 'string' }; // not required, because it may consist of spaces
const router = express.Router();

router.post('/login', async (req, res) => {
  const { email, password } = validate({ email: TEXT, password: PASSWORD }, req.body);
  ensure(password, 'password is required');
  res.json({ success: true, data: await sessions.login(email, password) });
});

router.post('/refresh', async (req, res) => {
  const { refreshToken } = validate({ refreshToken: TEXT }, req.body);
  res.json({ success: true, data: await sessions.refresh(refreshToken) });
});

router.post('/logout', authenticate, async (req, res) => {
  await sessions.logout(req.user.id, req.sessionId);
  res.json({ success: true, data: null });
});

router.get('/me', authenticate, (req, res) => {
  res.json({ success: true, data: publicUser(req.user) });
});

router.post('/register', authenticate, requireAdmin, async (req, res) => {
  res.status(201).json({ success: true, data: publicUser(await register(req.body)) });
});

// Responds before looking up the account, so that attackers can't tell which email addresses have one.
router.post('/forgot-password', (req, res) => {
  const { email } = validate({ email: TEXT }, req.body);
  ensure(process.env.SMTP_HOST, "This server can't send email. Ask an administrator for a new password", 409);
  res.json({ success: true, data: null });
  sessions.offerReset(email).catch((error) => console.error(`Couldn't send a password reset link: ${error.message}`));
});

router.post('/reset-password', async (req, res) => {
  const { token, password } = validate({ token: TEXT, password: PASSWORD }, req.body);
  await sessions.resetPassword(token, password);
  res.json({ success: true, data: null });
});

module.exports = router;


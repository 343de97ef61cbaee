const express = require('express');
const { users, publicUser, change, remove } = require('../auth/accounts');
const { requireAdmin } = require('../middleware/auth');
const { readId } = require('../utils/validation');

const router = express.Router();

async function listed(req, visiblePart) {
  const list = await users.list(req.query);
  return { success: true, ...list, data: list.data.map(visiblePart) };
}

%% if app.refersToAccounts
/** Everyone needs the names to choose a person, but only administrators can see the other fields. */
router.get('/', async (req, res, next) => {
  if (req.user.role === 'admin') return next();
  res.json(await listed(req, ({ id, username }) => ({ id, username })));
});

%% end
router.use(requireAdmin);

router.get('/', async (req, res) => {
  res.json(await listed(req, publicUser));
});

router.put('/:id', async (req, res) => {
  res.json({ success: true, data: publicUser(await change(readId(req.params.id), req.body)) });
});

router.delete('/:id', async (req, res) => {
  await remove(readId(req.params.id));
  res.json({ success: true, data: null });
});

module.exports = router;


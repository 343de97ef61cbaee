const express = require('express');
const { users, publicUser, change, remove } = require('../auth/accounts');
const { readId } = require('../utils/validation');

const router = express.Router();

router.get('/', async (req, res) => {
  res.json({ success: true, data: (await users.list()).map(publicUser) });
});

router.put('/:id', async (req, res) => {
  res.json({ success: true, data: publicUser(await change(readId(req.params.id), req.body)) });
});

router.delete('/:id', async (req, res) => {
  await remove(readId(req.params.id));
  res.json({ success: true, data: null });
});

module.exports = router;


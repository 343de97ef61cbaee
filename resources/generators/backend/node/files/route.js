const express = require('express');
const { Records } = require('../db/records');
const { storage, validate<%entity.name%> } = require('../models/<%entity.modelFile%>');
const { readId } = require('../utils/validation');

const router = express.Router();
const records = new Records(storage);

router.get('/', async (req, res) => {
  res.json({ success: true, ...(await records.list(req.query)) });
});

router.get('/:id', async (req, res) => {
  res.json({ success: true, data: await records.get(readId(req.params.id)) });
});

router.post('/', async (req, res) => {
  res.status(201).json({ success: true, data: await records.create(validate<%entity.name%>(req.body)) });
});

router.put('/:id', async (req, res) => {
  res.json({ success: true, data: await records.update(readId(req.params.id), validate<%entity.name%>(req.body, true)) });
});

router.delete('/:id', async (req, res) => {
  await records.remove(readId(req.params.id));
  res.json({ success: true, data: null });
});

module.exports = router;


// Minimal Express handlers that use the database of the service in the working directory. service-speed.js starts them.
const own = require('module').createRequire(`${process.cwd()}/`);
own('dotenv').config();
const express = own('express');
const { initializeDatabase, getDb, nextId, query, insert } = own('./src/db/database');

const now = () => new Date().toISOString().slice(0, 19);
const sql = {
  list: async () => (await query('SELECT "id", "title", "author", "unit_price", "is_read", "created_at", "updated_at" FROM "book"'))
    .map(([id, title, author, unitPrice, isRead, createdAt, updatedAt]) => ({ id, title, author, unitPrice, isRead, createdAt, updatedAt })),
  add: ({ title, author }) => insert('INSERT INTO "book" ("title", "author", "created_at", "updated_at") VALUES (?, ?, ?, ?)', [title, author, now(), now()]),
};
const documents = {
  list: () => getDb().collection('book').find().toArray(),
  add: async (book) => getDb().collection('book').insertOne({ ...book, _id: await nextId('book'), createdAt: new Date(), updatedAt: new Date() }),
};
const books = query ? sql : documents;

initializeDatabase().then(() => express().use(express.json())
  .get('/api/book', async (req, res) => res.json({ success: true, data: await books.list() }))
  .post('/api/book', async (req, res) => res.json({ success: true, data: await books.add(req.body) }))
  .listen(process.env.PORT, '127.0.0.1', () => console.log('running')));

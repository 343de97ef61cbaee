const express = require('express');
%% if model.file
const { validate<%model.name%> } = require('<%src%>/models/<%model.file%>');
%% end
%% if database.sqlite
const { getDb, saveDatabase } = require('<%src%>/db/database');
%% elif database.mongodb
const { getDb, nextId } = require('<%src%>/db/database');
%% else
const { getDb } = require('<%src%>/db/database');
%% end
const { HttpError } = require('<%src%>/middleware/errorHandler');
%% if database.isSql
const { toDbKeys, fromDbKeys } = require('<%src%>/utils/naming');
%% end

const router = express.Router();

// GET /api/<%route%>
// __TODO_GET_ALL__

// GET /api/<%route%>/:id
// __TODO_GET_ONE__

// POST /api/<%route%>
// __TODO_POST__

// PUT /api/<%route%>/:id
// __TODO_PUT__

// DELETE /api/<%route%>/:id
// __TODO_DELETE__

module.exports = router;

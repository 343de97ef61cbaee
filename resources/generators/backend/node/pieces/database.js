%% if database.sqlite
const initSqlJs = require('sql.js');
const fs = require('fs');
const path = require('path');

let db = null;
const DB_PATH = path.join(__dirname, 'data.db');
%% elif database.mongodb
const mongoose = require('mongoose');
require('dotenv').config();

const MONGODB_URI = process.env.MONGODB_URI || 'mongodb://localhost:27017/<%database.prefix%>';
%% else
%% if database.mysql
const mysql = require('mysql2/promise');
%% else
const { Pool } = require('pg');
%% end
const { databaseUrl } = require('<%src%>/db/address');
require('dotenv').config();

let pool = null;
%% end

// __TODO_INIT__

// __TODO_GET_DB__

%% if database.sqlite
// __TODO_SAVE__

module.exports = { initializeDatabase, getDb, saveDatabase };
%% else
module.exports = { initializeDatabase, getDb };
%% end

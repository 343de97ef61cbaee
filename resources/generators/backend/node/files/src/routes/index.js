const express = require('express');
%% if app.hasLogins
const { authenticate } = require('../middleware/auth');
%% end

const router = express.Router();

%% if app.hasLogins
router.use('/auth', require('./auth'));
// All routes below require an access token.
router.use(authenticate);
router.use('/users', require('./users'));
%% end
%% for route in routes
router.use('/<%route.encodedPath%>', require('./<%route.file%>'));
%% end

module.exports = router;


const express = require('express');

const router = express.Router();

%% for route in routes
router.use('/<%route.encodedPath%>', require('./<%route.file%>'));
%% end

module.exports = router;


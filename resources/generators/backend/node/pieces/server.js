require('dotenv').config();
const express = require('express');
const cors = require('cors');
%% if app.hasSwagger
const swaggerUi = require('swagger-ui-express');
const { swaggerSpec } = require('<%src%>/config/swagger');
%% end
const { initializeDatabase } = require('<%src%>/db/database');
const routes = require('<%src%>/routes');

const app = express();
const PORT = process.env.PORT || <%backend.port%>;

// __TODO_MIDDLEWARE__

%% if app.hasSwagger
// __TODO_SWAGGER__

%% end
// __TODO_ROUTES__

// __TODO_ERROR_HANDLER__

// __TODO_LISTEN__

const path = require('path');
require('dotenv').config({ path: path.join(__dirname, '..', '.env') });

const express = require('express');
const cors = require('cors');
%% if app.hasSwagger
const swaggerUi = require('swagger-ui-express');
const { swaggerSpec } = require('./config/swagger');
%% end
const { initializeDatabase } = require('./db/database');
const { errorHandler, notFound } = require('./middleware/errorHandler');
const routes = require('./routes');
%% if app.hasLogins
%% if database.mongodb
const { indexAccounts } = require('./models/AuthUser');
%% end
const { seedAdmin } = require('./scripts/seedAdmin');
%% end

const app = express();
const PORT = process.env.PORT || <%backend.port%>;

app.disable('x-powered-by');
app.use(cors({
  origin: [
%% for origin in backend.origins
    '<%origin%>',
%% end
  ],
  allowedHeaders: ['Authorization', 'Content-Type'],
}));
app.use(express.json({
  limit: '10mb',
  verify: (req, res, body, encoding) => { // rejects invalid UTF-8, which would otherwise be stored as "\uFFFD"
    if (encoding === 'utf-8') new TextDecoder(encoding, { fatal: true }).decode(body);
  },
}));

%% if app.hasSwagger
app.get('/api-docs/swagger.json', (req, res) => res.json(swaggerSpec));
app.use('/api-docs', swaggerUi.serve, swaggerUi.setup(swaggerSpec));
%% end
app.use('/api', routes);
app.use(notFound);
app.use(errorHandler);

function listen(host) {
  return new Promise((resolve, reject) => {
    app.listen(PORT, host, (error) => (error ? reject(error) : resolve()));
  });
}

async function start() {
  await initializeDatabase();
%% if app.hasLogins
%% if database.mongodb
  await indexAccounts();
%% end
  await seedAdmin();
%% end
  await listen(process.env.HOST || '127.0.0.1');
  if (!process.env.HOST) {
    // "localhost" can mean 127.0.0.1 or ::1, so listen on both. Some computers don't have IPv6.
    await listen('::1').catch((error) => {
      if (error.code === 'EADDRINUSE') throw error;
    });
  }
  console.log(`<%app.name|js%> is running at http://localhost:${PORT}`);
}

start().catch((error) => {
  const advice = error.code === 'EADDRINUSE' ? '. Choose another PORT in .env' : '';
  console.error(`The server couldn't start: ${error.message || error.code}${advice}`);
  process.exit(1);
});


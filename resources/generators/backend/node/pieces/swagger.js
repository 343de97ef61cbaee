const swaggerJsdoc = require('swagger-jsdoc');

// __TODO_SETUP__

// __TODO_PATHS__

module.exports = swaggerSpec;

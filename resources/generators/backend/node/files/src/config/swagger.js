%% if hasDataModel
const models = require('../models');

%% end
const RESOURCES = [
%% for route in routes
%% if hasDataModel
  { name: '<%route.name%>', path: '/<%route.path%>', fields: models.<%route.name%>.<%route.name%>Fields },
%% else
  { name: '<%route.name%>', path: '/<%route.path%>', fields: {} },
%% end
%% end
];

const TYPES = {
  string: { type: 'string' },
  number: { type: 'number' },
  boolean: { type: 'boolean' },
  date: { type: 'string', example: '2024-12-12T00:00:00' },
  reference: { type: 'integer', example: 1 },
  list: { type: 'array', items: { type: 'integer' }, example: [] },
};

const object = (properties) => ({ type: 'object', properties });
const json = (schema) => ({ 'application/json': { schema } });
const success = (data) => ({ description: 'Success', content: json(object({ success: TYPES.boolean, data })) });
const failure = {
  description: 'What went wrong',
  content: json(object({ success: { type: 'boolean', example: false }, error: TYPES.string, message: TYPES.string })),
};

function pathsOf({ name, path, fields }) {
  const entries = Object.entries(fields);
  const values = Object.fromEntries(entries.map(([key, field]) => [key, { ...TYPES[field.type], nullable: !field.required }]));
  const required = entries.filter(([, field]) => field.required).map(([key]) => key);
  const record = object({ id: TYPES.reference, ...values, createdAt: TYPES.date, updatedAt: TYPES.date });
  const operation = (summary, status, data, body) => ({
    tags: [name],
    summary,
    ...(body && { requestBody: { required: true, content: json(body) } }),
    responses: { [status]: success(data), default: failure },
  });
  return {
    [path]: {
      get: operation(`List all ${name} records`, 200, { type: 'array', items: record }),
      post: operation(`Create new ${name}`, 201, record, { ...object(values), ...(required.length > 0 && { required }) }),
    },
    [`${path}/{id}`]: {
      parameters: [{ name: 'id', in: 'path', required: true, schema: TYPES.reference }],
      get: operation(`Get ${name} by ID`, 200, record),
      put: operation(`Update ${name}`, 200, record, object(values)),
      delete: operation(`Delete ${name}`, 200, { type: 'object', nullable: true, example: null }),
    },
  };
}

%% if app.hasLogins
/** `texts` are the keys of its body, parted by blanks. */
function loginOperation(summary, texts, isPublic = false) {
  const body = texts && object(Object.fromEntries(texts.split(' ').map((key) => [key, TYPES.string])));
  return {
    tags: ['Logins'],
    summary,
    ...(isPublic && { security: [] }),
    ...(body && { requestBody: { required: true, content: json(body) } }),
    responses: { '2XX': success({}), default: failure },
  };
}

const LOGIN_PATHS = {
  '/auth/login': { post: loginOperation('Log in', 'email password', true) },
  '/auth/refresh': { post: loginOperation('Get new tokens', 'refreshToken', true) },
  '/auth/logout': { post: loginOperation('Log out') },
  '/auth/me': { get: loginOperation('Get the own account') },
  '/auth/register': { post: loginOperation('Create an account', 'email username password role') },
  '/auth/forgot-password': { post: loginOperation('Ask for a reset link', 'email', true) },
  '/auth/reset-password': { post: loginOperation('Set a new password', 'token password', true) },
  '/users': { get: loginOperation('List all accounts') },
  '/users/{id}': {
    parameters: [{ name: 'id', in: 'path', required: true, schema: TYPES.reference }],
    put: loginOperation('Update an account', 'email username password role'),
    delete: loginOperation('Delete an account'),
  },
};

%% end
const swaggerSpec = {
  openapi: '3.0.3',
  info: { title: '<%app.name|js%>', version: '1.0.0' },
  servers: [{ url: '/api' }],
%% if app.hasLogins
  components: { securitySchemes: { bearer: { type: 'http', scheme: 'bearer' } } },
  security: [{ bearer: [] }],
  paths: Object.assign({}, LOGIN_PATHS, ...RESOURCES.map(pathsOf)),
%% else
  paths: Object.assign({}, ...RESOURCES.map(pathsOf)),
%% end
};

module.exports = { swaggerSpec };


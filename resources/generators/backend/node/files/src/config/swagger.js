%% if hasDataModel
const models = require('../models');
%% end
const { mayBeNull } = require('../utils/validation');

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
/** Returns the schema of an object in which all of these properties are required. */
const complete = (properties) => ({ ...object(properties), required: Object.keys(properties) });
const json = (schema) => ({ 'application/json': { schema } });
function success(data) {
  const response = complete({ success: TYPES.boolean, data });
  if (data.type === 'array') response.properties.total = { type: 'integer', description: 'The number of all records, if limit is set' };
  return { description: 'Success', content: json(response) };
}
const failure = {
  description: 'Error',
  content: json(complete({ success: { type: 'boolean', example: false }, error: TYPES.string, message: TYPES.string })),
};
const NOTHING = { type: 'object', nullable: true, example: null };

const selection = (name, description, schema) => ({ name, in: 'query', description, schema });
const SELECTION = [
  selection('limit', 'Returns a page with up to this many records, newest first', { type: 'integer', minimum: 1, maximum: 1000 }),
  selection('page', 'The number of the page', { type: 'integer', minimum: 1, default: 1 }),
  { ...selection('ids', 'Returns only the records with these ids', { type: 'array', items: TYPES.reference }), explode: false },
];

function pathsOf({ name, path, fields }) {
  const entries = Object.entries(fields);
  const valuesWhere = (isNullable) => Object.fromEntries(entries.map(([key, field]) => [key, { ...TYPES[field.type], nullable: isNullable(field) }]));
  const values = valuesWhere((field) => !field.required && field.type !== 'list');
  const required = entries.filter(([, field]) => field.required).map(([key]) => key);
  const record = { title: name, ...complete({ id: TYPES.reference, ...valuesWhere(mayBeNull), createdAt: TYPES.date, updatedAt: TYPES.date }) };
  const operation = (summary, status, data, body) => ({
    tags: [name],
    summary,
    ...(body && { requestBody: { required: true, content: json(body) } }),
    responses: { [status]: success(data), default: failure },
  });
  return {
    [path]: {
%% if hasDataModel
      get: { ...operation(`List all ${name} records`, 200, { type: 'array', items: record }), parameters: SELECTION },
%% else
      get: operation(`List all ${name} records`, 200, { type: 'array', items: record }),
%% end
      post: operation(`Create new ${name}`, 201, record, { ...object(values), ...(required.length > 0 && { required }) }),
    },
    [`${path}/{id}`]: {
      parameters: [{ name: 'id', in: 'path', required: true, schema: TYPES.reference }],
      get: operation(`Get ${name} by ID`, 200, record),
      put: operation(`Update ${name}`, 200, record, object(values)),
      delete: operation(`Delete ${name}`, 200, NOTHING),
    },
  };
}

%% if app.hasLogins
const ROLE = { type: 'string', enum: ['admin', 'user'] };
const ACCOUNT = {
  title: 'Account',
  ...complete({ id: TYPES.reference, email: TYPES.string, username: TYPES.string, role: ROLE, createdAt: TYPES.date }),
};
const SESSION = complete({ accessToken: TYPES.string, refreshToken: TYPES.string, user: ACCOUNT });
const CHANGE = object({ email: TYPES.string, username: TYPES.string, password: TYPES.string, role: ROLE });

const textsOf = (...keys) => complete(Object.fromEntries(keys.map((key) => [key, TYPES.string])));

function loginOperation(summary, data, body, status = 200) {
  return {
    tags: ['Logins'],
    summary,
    ...(body && { requestBody: { required: true, content: json(body) } }),
    responses: { [status]: success(data), default: failure },
  };
}

const withoutLogin = (operation) => ({ post: { ...operation, security: [] } });

const LOGIN_PATHS = {
  '/auth/login': withoutLogin(loginOperation('Log in', SESSION, textsOf('email', 'password'))),
  '/auth/refresh': withoutLogin(loginOperation('Get new tokens', SESSION, textsOf('refreshToken'))),
  '/auth/forgot-password': withoutLogin(loginOperation('Request a password reset link', NOTHING, textsOf('email'))),
  '/auth/reset-password': withoutLogin(loginOperation('Set a new password', NOTHING, textsOf('token', 'password'))),
  '/auth/logout': { post: loginOperation('Log out', NOTHING) },
  '/auth/me': { get: loginOperation('Get your own account', ACCOUNT) },
  '/auth/register': { post: loginOperation('Create an account', ACCOUNT, { ...CHANGE, required: ['email', 'username', 'password'] }, 201) },
%% if app.refersToAccounts
  '/users': {
    parameters: SELECTION,
    get: loginOperation('List all accounts (only administrators see more than the names)', {
      type: 'array',
      items: { ...ACCOUNT, title: 'ListedAccount', required: ['id', 'username'] },
    }),
  },
%% else
  '/users': { parameters: SELECTION, get: loginOperation('List all accounts', { type: 'array', items: ACCOUNT }) },
%% end
  '/users/{id}': {
    parameters: [{ name: 'id', in: 'path', required: true, schema: TYPES.reference }],
    put: loginOperation('Update an account', ACCOUNT, CHANGE),
    delete: loginOperation('Delete an account', NOTHING),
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


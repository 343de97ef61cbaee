%% if entities
const models = require('../models');

%% end
const RESOURCES = [
%% for route in routes
%% if entities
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

const swaggerSpec = {
  openapi: '3.0.3',
  info: { title: '<%app.name|js%>', version: '1.0.0' },
  servers: [{ url: '/api' }],
  paths: Object.assign({}, ...RESOURCES.map(pathsOf)),
};

module.exports = { swaggerSpec };


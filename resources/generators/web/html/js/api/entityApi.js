import { api } from './client.js';

const ENDPOINT = '<%entity.endpoint%>';
const pathOf = (id) => `${ENDPOINT}/${encodeURIComponent(id)}`;

export const <%entity.lower%>Api = {
  getAll: () => api.get(ENDPOINT),
  getById: (id) => api.get(pathOf(id)),
  create: (data) => api.post(ENDPOINT, data),
  update: (id, data) => api.put(pathOf(id), data),
  remove: (id) => api.delete(pathOf(id)),
};

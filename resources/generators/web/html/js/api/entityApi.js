// API client for <%entity.name%> entity
import { api } from './client.js';

const ENDPOINT = '<%entity.endpoint%>';
const pathOf = (id) => `${ENDPOINT}/${encodeURIComponent(id)}`;

export const <%entity.lower%>Api = {
  // Get all <%entity.lower%>
  getAll: () => api.get(ENDPOINT),
  // Get <%entity.lower%> by ID
  getById: (id) => api.get(pathOf(id)),
  // Create new <%entity.lower%>
  create: (data) => api.post(ENDPOINT, data),
  // Update <%entity.lower%>
  update: (id, data) => api.put(pathOf(id), data),
  // Delete <%entity.lower%>
  remove: (id) => api.delete(pathOf(id)),
};

import { api } from './client.js';
import { readPage } from './pages.js';
import { savedRecord, withCurrentLists } from '../config/api.js';

const ENDPOINT = '<%entity.endpoint%>';
%% include shared/api/labels.inc
const pathOf = (id) => `${ENDPOINT}/${encodeURIComponent(id)}`;

export const <%entity.lower%>Api = {
  getAll: () => api.get(ENDPOINT),
  getPage: (number, size) => readPage((query) => api.getList(ENDPOINT + query), number, size),
  getById: (id) => api.get(pathOf(id)),
  create: async (data) => savedRecord(data, await api.post(ENDPOINT, data), LABELS),
  /** If you pass the record as the user saw it, changes that someone else has made to the same lists aren't lost. */
  async update(id, data, shown) {
    const hasLists = shown && Object.values(data).some(Array.isArray);
    const changes = hasLists ? withCurrentLists(data, shown, await api.get(pathOf(id))) : data;
    return savedRecord(changes, await api.put(pathOf(id), changes), LABELS);
  },
  remove: (id) => api.delete(pathOf(id)),
};

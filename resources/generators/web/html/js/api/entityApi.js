import { api } from './client.js';
import { readPage } from './pages.js';
import { savedRecord, withShownLists } from '../config/api.js';

const ENDPOINT = '<%entity.endpoint%>';
%% include shared/api/labels.inc
const pathOf = (id) => `${ENDPOINT}/${encodeURIComponent(id)}`;

export const <%entity.lower%>Api = {
  getAll: () => api.get(ENDPOINT),
  getPage: (number, size) => readPage((query) => api.getList(ENDPOINT + query), number, size),
  getById: (id) => api.get(pathOf(id)),
  create: async (data) => savedRecord(data, await api.post(ENDPOINT, data), LABELS),
  /** If you pass the record as the user saw it, changes that someone else has made to the same lists aren't lost. */
  update: async (id, data, shown) => savedRecord(data, await api.put(pathOf(id), shown ? withShownLists(data, shown) : data), LABELS),
  remove: (id) => api.delete(pathOf(id)),
};

%% if family.isSvelte
import { fromApiObject } from './config';
%% elif family.isVue
import { fromApiObject } from '@/config/api';
%% else
import { fromApiObject } from '../config/api';
%% end
import client, { reasonOf } from './client';

%% include names.inc

/** "Failed to delete tool. Tool Drill can't be deleted: Loan #2 refers to it" */
export async function explain(failure: string, error: unknown): Promise<string> {
  const reason = reasonOf(error);
  return reason ? `${failure}. ${await withNames(reason, async (path) => fromApiObject((await client.get(path)).data.data))}` : `${failure}<%backend.need%>`;
}

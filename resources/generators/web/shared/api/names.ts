%% if family.isSvelte
import { fromApiObject } from './config';
%% elif family.isVue
import { fromApiObject } from '@/config/api';
%% else
import { fromApiObject } from '../config/api';
%% end
import client, { NO_ANSWER, reasonOf } from './client';

%% include names.inc

/** "Error loading data. The server does not answer" */
export const failureOf = (what: string, error: unknown) => (error ? `${what}. ${reasonOf(error) ?? NO_ANSWER}` : what);

const read: Read = async (path) => [(await client.get(path)).data.data].flat().map((record) => fromApiObject<object>(record));

/** What the records of an entity are called that have no text of their own. */
export const readNames = (entity: string, records: object[]) => namesIn(entity, records, read);

/** "Failed to delete tool. Tool Drill can't be deleted: Loan #2 refers to it" */
export const explain = (what: string, error: unknown) =>
  withNames(failureOf(what, error), read);

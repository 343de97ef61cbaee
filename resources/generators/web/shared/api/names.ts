%% if family.isSvelte
import { fromApiObject } from './config';
%% elif family.isVue
import { fromApiObject } from '@/config/api';
%% else
import { fromApiObject } from '../config/api';
%% end
import client, { NO_ANSWER, reasonOf } from './client';

%% include names.inc

/** Adds the server's error message, if there is one: "Error loading data. No response from the server" */
export function failureOf(what: string, error: unknown): string {
  return error ? `${what}. ${withAdvice(reasonOf(error) ?? NO_ANSWER)}` : what;
}

const read: Read = async (path) => [(await client.get(path)).data.data].flat().map((record) => fromApiObject<object>(record));

/** Returns the names of all records of an entity. */
export const readNames = (entity: string) => loadNames(entity, read);

/** Calls `namesFor` with this website's server. */
export const readNamesFor = (records: object[], references: Record<string, string>, limit?: number) => namesFor(records, references, read, limit);

/** Like `failureOf`, but with names instead of ids: "Failed to delete tool. Loan Drill refers to it" */
export const explain = (what: string, error: unknown) =>
  withNames(failureOf(what, error), read);

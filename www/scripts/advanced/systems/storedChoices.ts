import type { StoredChoices, TokenEntry } from '../core/records';
import { isRecord, listOf } from '../core/values';

/** What local storage has: a log-in token lies there only in documents of earlier versions. */
export type StoredEntry = Omit<TokenEntry, 'token'> & { token?: string };
export type StoredDocument = Omit<StoredChoices, 'token' | 'settings'> & {
  token: StoredEntry[];
  settings: unknown;
  /** How earlier versions said which systems are not to be connected. */
  loggedOut?: string[];
};

/** Reads a stored document of any shape. What is missing or damaged in it counts as empty, and the rest counts. */
export function readChoices(document: unknown): StoredDocument | undefined {
  if (!isRecord(document)) return undefined;
  const { enabled, prompt, passthrough, autoLogin, token, settings, loggedOut } = document;
  return {
    enabled: idsOf(enabled),
    prompt: idsOf(prompt),
    passthrough: idsOf(passthrough),
    autoLogin: idsOf(autoLogin),
    token: entriesOf(token),
    settings,
    ...(loggedOut === undefined ? {} : { loggedOut: idsOf(loggedOut) }),
  };
}

const isId = (value: unknown): value is string | number =>
  (typeof value === 'string' && value !== '') || typeof value === 'number';

const idsOf = (value: unknown): string[] => [...new Set(listOf(value).filter(isId).map(String))];

function entriesOf(value: unknown): StoredEntry[] {
  const entries = listOf(value)
    .filter(isRecord)
    .flatMap(({ serverId, username, token }) => {
      if (!isId(serverId) || typeof username !== 'string') return [];
      return [{ serverId: `${serverId}`, username, ...(typeof token === 'string' && token && { token }) }];
    });
  // Tokens of systems whose ids had another form are worth nothing any more.
  if (!entries[0]?.serverId.includes('-')) return entries;
  return entries.map(({ serverId, username }) => ({ serverId, username }));
}

import { isPlainObject } from 'es-toolkit';

/**
 * Files under other keys what a store holds, however deep. Whatever hasn't changed stays the very same. Live objects are left as they
 * are, and out of records in which their key changes: their recorder lists them again.
 *
 * @param rename gives the new key for an old one, and any other text as it is
 */
export function refile(value: unknown, rename: (key: string) => string): unknown {
  if (typeof value === 'string') return rename(value);
  if (Array.isArray(value)) {
    const items = value.map((item) => refile(item, rename));
    return items.every((item, index) => item === value[index]) ? value : items;
  }
  if (!isPlainObject(value)) return value;
  const before = Object.entries(value);
  const after = before.flatMap(([key, member]): [string, unknown][] => {
    const name = rename(key);
    return name !== key && [member].flat().some(isLive) ? [] : [[name, refile(member, rename)]];
  });
  const isSame = before.every(
    ([key, member], index) => after[index]?.[0] === key && after[index][1] === member,
  );
  return isSame ? value : Object.fromEntries(after);
}

/** The same for whatever is filed under the keys of recorders. `find` gives the new key of one, if it has another. */
export const refileServers = <State extends object>(
  state: State,
  find: (serverKey: string) => string | undefined,
): State =>
  refile(state, (key) => {
    const serverKey = /^[^/]+\/[^/]+\//.exec(key)?.[0] ?? '';
    const next = find(serverKey);
    return next ? next + key.slice(serverKey.length) : key;
  }) as State; // of the same form

const isLive = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !isPlainObject(value);

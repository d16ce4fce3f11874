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

const isLive = (value: unknown): boolean =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !isPlainObject(value);

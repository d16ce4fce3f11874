import { type Fields, isRecord } from '../core/values';

/**
 * Takes over settings that were stored. One that is known must have its type. Of names that aren't known, plain values are
 * kept for whoever may know them.
 */
export function applySettings(settings: object, stored: unknown): void {
  if (!isRecord(stored)) return;
  const known = settings as Fields;
  for (const [name, value] of Object.entries(stored)) {
    const current = memberOf(known, name);
    if (isRecord(current)) applySettings(current, value);
    else if (current === undefined ? isPlain(value) : typeof value === typeof current)
      put(known, name, value);
  }
}

/**
 * Takes over a default of the web service.
 * @param path such as "quickReplay.newTab"
 * @param text "1" stands for yes
 */
export function applyDefault(settings: object, path: string, text: string): void {
  const names = path.split('.');
  const last = names.pop() ?? '';
  const group = names.reduce<unknown>(
    (members, name) => isRecord(members) && memberOf(members, name),
    settings,
  );
  if (!isRecord(group)) return;
  const current = memberOf(group, last);
  if (isRecord(current)) return; // a text can't take the place of a whole group
  if (typeof current === 'boolean') put(group, last, text === '1');
  else if (typeof current !== 'number') put(group, last, text);
  else if (!Number.isNaN(Number.parseInt(text, 10))) put(group, last, Number.parseInt(text, 10));
}

/** Only what the record itself has: a name such as "constructor" leads out of it. */
const memberOf = (members: Fields, name: string): unknown =>
  Object.hasOwn(members, name) ? members[name] : undefined;

/** Defines the member, where an assignment to "__proto__" would do something else. */
function put(members: object, name: string, value: unknown): void {
  Object.defineProperty(members, name, { value, configurable: true, enumerable: true, writable: true });
}

const isPlain = (value: unknown): boolean => ['boolean', 'number', 'string'].includes(typeof value);

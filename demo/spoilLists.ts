import type { Answer } from './steering';

/** A reply whose lists are shorter or missing, as `Answer` explains. Lists inside of others stay. */
export function spoilLists(body: unknown, way: NonNullable<Answer['lists']>): unknown {
  if (typeof body !== 'object' || body === null || Buffer.isBuffer(body)) return body;
  const entries = Object.entries(body).map(([name, value]): [string, unknown] => {
    if (!Array.isArray(value)) return [name, value];
    const kept = { empty: 0, first: 1, half: value.length / 2, missing: undefined }[way];
    return [name, kept === undefined ? undefined : value.slice(0, kept)];
  });
  return Object.fromEntries(entries); // JSON leaves out what is undefined
}

import { errors } from '../../api-v2/head/errors';

/** What the web service answers, as far as a call has looked at it. */
export type Reply = Readonly<Record<string, unknown>>;

/** Gives a JSON text as what it describes. Nothing in it is ever run. */
export const parseJSON = (text: string): unknown => JSON.parse(text);

/** Whether a reply tells that the web service didn't do what it was asked. */
export function isRefusal(reply: unknown): boolean {
  const texts: readonly unknown[] = [...Object.values(errors), kzweb.ERROR_J, kzweb.ERROR_H, kzweb.ERROR_C];
  return texts.includes(reply) || reply === -1 || (isRecord(reply) && reply.success === false);
}

/** The record that a reply holds; nothing where it is a refusal, or can't be read. */
export function readRecord(reply: unknown): Reply | undefined {
  const content = typeof reply === 'string' ? parseOrNothing(reply) : reply;
  return isRecord(content) && !isRefusal(content) ? content : undefined;
}

function parseOrNothing(text: string): unknown {
  try {
    return kzweb.parseJSON(text);
  } catch {
    return undefined; // an error text, or half a reply
  }
}

/** The entries of a list in a reply. */
export const listIn = <Entry>(reply: Reply, name: string): Entry[] => {
  const list = reply[name];
  return Array.isArray(list) ? (list.filter(isRecord) as Entry[]) : [];
};

const isRecord = (value: unknown): value is Reply => typeof value === 'object' && value !== null;

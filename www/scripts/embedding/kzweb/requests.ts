import { type Reply, readRecord } from './replies';

export const NO_SUCH_ADDRESS = 'There was a problem with the URL.';
export const NO_CONFIGURATION = 'Bad config request.';

/** What callers hand in to be told of a result, or of -1. As a method, it may name the results that its own call has. */
export type Callback = { call(...results: unknown[]): void }['call'];

type Value = string | number | readonly (string | number)[] | undefined;

/** Names and values as the web service reads them. A value that is missing is left out; a list repeats its name. */
export const pairs = (values: Readonly<Record<string, Value>>, separator = ';'): string =>
  Object.entries(values)
    .flatMap(([name, value]) =>
      value === undefined ? [] : [value].flat().map((one) => `${name}=${encodeURIComponent(one)}`),
    )
    .join(separator);

type Answer = { status: number; text: string };

/** Asks, and holds the page until the reply has come; gives nothing where none comes. */
export function askAndWait(path: string, form?: string): Answer | undefined {
  const request = new XMLHttpRequest();
  request.open(form === undefined ? 'GET' : 'POST', kzweb.subdir + path, false);
  if (form !== undefined) request.setRequestHeader('Content-Type', FORM);
  try {
    request.send(form);
  } catch {
    return undefined; // the connection has failed
  }
  return { status: request.status, text: request.responseText };
}

const FORM = 'application/x-www-form-urlencoded';

/** Asks, and reads the record that comes back. The callback gets nothing for a failure of any kind. */
export async function askForRecord(path: string, callback: (reply?: Reply) => void): Promise<void> {
  const response = await fetch(kzweb.subdir + path).catch(() => undefined);
  const text = response?.status === 200 ? await response.text().catch(() => '') : '';
  callback(readRecord(text));
}

/** Sends a command. Nobody reads the reply, so one that is refused goes unnoticed. */
export function sendCommand(path: string, values: Readonly<Record<string, Value>>): void {
  const headers = { 'Content-Type': FORM };
  fetch(kzweb.subdir + path, { method: 'POST', headers, body: pairs(values) }).catch(() => {});
}

/** Asks and waits for a record. Whatever else comes back is an error with the given text. */
export function waitForRecord(path: string, refusal = NO_SUCH_ADDRESS): Reply | -1 {
  const answer = askAndWait(path);
  if (!answer) return -1;
  if (answer.status !== 200) throw new Error(NO_SUCH_ADDRESS);
  const reply = readRecord(answer.text);
  if (!reply) throw new Error(refusal);
  return reply;
}

/**
 * Asks for a list on a page of the web service: with a callback it comes there later, and without one the page waits.
 *
 * @param refusal the error text where the page waits and is refused
 */
export function askForList<Item, Further extends unknown[]>(
  path: string,
  callback: unknown,
  read: (reply: Reply) => [list: Item[], ...Further],
  refusal?: string,
): Item[] | -1 {
  if (typeof callback === 'function') {
    askForRecord(path, (reply) => callback(...(reply ? read(reply) : [-1])));
    return [];
  }
  const reply = waitForRecord(path, refusal);
  return reply === -1 ? -1 : read(reply)[0];
}

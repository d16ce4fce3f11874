/*
 * Starts a web service with the caller's options laid over the usual ones, and stops it when the
 * running test ends. Logging in builds on posting, and posting and getting share one fetch that
 * reads the whole answer. The session goes into later requests as `s`.
 */
import { onTestFinished } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { DemoService } from '../DemoService';
import { kindDemo } from '../kindDemo';
import type { DemoOptions } from '../steering';

type Data = Record<string, string | number | readonly string[]>;

type Asked = { status: number; headers: Headers; bytes: Buffer; body: unknown };

/** A demo web service for the running test, and ways to ask it as a client does. */
export async function startService(options: DemoOptions = {}) {
  const service = await DemoService.start({ ...kindDemo, ...options });
  onTestFinished(() => service.stop());

  const ask = async (path: string, init?: RequestInit): Promise<Asked> => {
    const response = await fetch(service.url + path, init);
    const { status, headers } = response;
    // The bytes are kept beside the text, since a JPEG would not survive decoding as UTF-8.
    const bytes = Buffer.from(await response.arrayBuffer());
    const isJson = headers.get('Content-Type') === 'application/json';
    return { status, headers, bytes, body: isJson ? JSON.parse(bytes.toString()) : bytes.toString() };
  };
  const get = (name: keyof typeof urls, data: Data = {}, headers: Record<string, string> = {}) =>
    ask(`${urls[name]}?${encode(data)}`, { headers });
  // With URLSearchParams as its body, fetch sets the form's content type by itself.
  const post = (name: keyof typeof urls, data: Data = {}) =>
    ask(urls[name], { method: 'POST', body: encode(data) });

  /** Logs in to a recorder and gives the session. */
  const logIn = async (recorder: number, u: string, p: string) => {
    const { body } = await post('login', { s: recorder, u, p, l: 1, output: 'json', responseVersion: 2 });
    return (body as { sessionId: string }).sessionId;
  };
  return { service, ask, get, post, logIn };
}

function encode(data: Data): URLSearchParams {
  const parameters = new URLSearchParams();
  for (const [name, value] of Object.entries(data)) {
    // A list repeats its name: `{ s: [1, 2] }` becomes `s=1&s=2`, and an empty one leaves no
    // parameter.
    for (const one of [value].flat()) parameters.append(name, `${one}`);
  }
  return parameters;
}

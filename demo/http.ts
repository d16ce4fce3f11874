import type { IncomingMessage, ServerResponse } from 'node:http';
import { TLSSocket } from 'node:tls';
import { omitBy } from 'es-toolkit';
import type { urls } from '../www/scripts/api-v2/head/urls';
import { Refusal } from './Refusal';
import type { Answer, LoggedRequest } from './steering';

/** A request as the routes read it. */
export type DemoRequest = {
  /** The method meant: a script-wrapped request names it in `verb`. */
  method: string;
  /** Relative to the web service's address, without the query. */
  path: string;
  /** What follows the route's own path, without the "/" between them. */
  argument: string;
  query: URLSearchParams;
  /** The parameters of the request, wherever they travel. */
  data: URLSearchParams;
  body: Buffer;
  incoming: IncomingMessage;
};

/** What a route answers; a stream writes its reply itself. */
export type DemoReply = Answer | { stream: (response: ServerResponse) => void };

export type Route = (request: DemoRequest) => DemoReply | Promise<DemoReply>;

/** The operations of one area, by the names of their paths. */
export type RouteTable = Partial<Record<keyof typeof urls, Route>>;

/** What the web service answers to a granted request. */
export const succeed = (body: object = {}): DemoReply => ({ body: { success: true, ...body } });

/** Lists as recorders send them: they leave out each one that would be empty. */
export const withoutEmpty = (lists: Readonly<Record<string, readonly unknown[]>>): object =>
  omitBy(lists, ({ length }) => length === 0);

/** The header that has a browser save a reply as a file. */
export const asDownload = (name: string) => ({
  'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
});

/** Several operations that share a path. */
export const byMethod =
  (routes: { GET?: Route; POST?: Route; PUT?: Route; DELETE?: Route }): Route =>
  (request) => {
    const route = routes[request.method as keyof typeof routes];
    if (!route) throw new Refusal(`${request.method} isn't possible here.`, 405);
    return route(request);
  };

/** Whether the client wants a WebSocket. */
export const isUpgrade = ({ incoming }: DemoRequest): boolean =>
  incoming.headers.upgrade?.toLowerCase() === 'websocket';

/** By what the client has reached the web service, such as "https://10.0.0.4:8443". */
export const originOf = ({ incoming }: Pick<DemoRequest, 'incoming'>): string =>
  `${incoming.socket instanceof TLSSocket ? 'https' : 'http'}://${incoming.headers.host}`;

/** The address by which the client knows the web service; ends in "/". */
export function addressOf(request: DemoRequest): string {
  const { url = '' } = request.incoming;
  return originOf(request) + url.slice(0, url.indexOf(request.path));
}

/** @param directory under which the web service answers */
export async function readRequest(incoming: IncomingMessage, directory: string): Promise<DemoRequest> {
  const { path, query } = splitAddress(incoming.url ?? '/', directory);
  const body = await readBody(incoming);
  const type = incoming.headers['content-type'] ?? '';
  // Frame and metadata addresses part their pairs with ";".
  const queryParameters = new URLSearchParams(query.replaceAll(';', '&'));
  const method = incoming.method === 'HEAD' ? 'GET' : incoming.method;
  return {
    method: queryParameters.get('verb') ?? method ?? 'GET',
    path,
    argument: '',
    query: queryParameters,
    data: type.includes('form') ? await readForm(body, type) : queryParameters,
    body,
    incoming,
  };
}

/** Clients send forms and short pieces of sound: whoever sends more bytes than this is cut off. */
const LARGEST_BODY = 4 * 2 ** 20;

async function readBody(incoming: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let length = 0;
  for await (const chunk of incoming as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length > LARGEST_BODY) throw new Error('The request is too large.');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

/** The fields of either form encoding; a file counts as its content. A form that can't be read has none. */
async function readForm(body: Buffer, type: string): Promise<URLSearchParams> {
  // The older client library parts the fields of a form with ";", too.
  if (type.includes('urlencoded')) return new URLSearchParams(body.toString().replaceAll(';', '&'));
  const response = new Response(body, { headers: { 'Content-Type': type } });
  const form = await response.formData().catch(() => new FormData());
  const fields = new URLSearchParams();
  for (const [name, value] of form)
    fields.append(name, typeof value === 'string' ? value : await value.text());
  return fields;
}

function splitAddress(address: string, directory: string): { path: string; query: string } {
  const [whole = ''] = address.slice(1).split('?', 1);
  const wayOut = directory.replaceAll(/[^/]+/g, '..'); // nothing of the web service lies beside its directory
  const path = whole.startsWith(directory) ? whole.slice(directory.length) : wayOut + whole;
  return { path, query: address.slice(whole.length + 2) };
}

export const logged = ({ incoming, path, query, data }: DemoRequest): LoggedRequest => ({
  method: incoming.method ?? 'GET',
  origin: originOf({ incoming }),
  path,
  query: [...query],
  form: data === query ? [] : [...data],
  headers: Object.fromEntries(Object.entries(incoming.headers).map(([name, value]) => [name, String(value)])),
  time: Date.now(),
  isGivenUp: false,
});

/** A function of the page, or of an object there: anything else would be a script of whoever wrote the address. */
const FUNCTION_NAME = /^[A-Za-z_$][\w$]*(\.[A-Za-z_$][\w$]*)*$/;

/** The function that is to be called with the answer, where a page asks by a script element. */
export function callbackOf({ query }: Pick<DemoRequest, 'query'>): string | undefined {
  const name = query.get('callback');
  return name !== null && FUNCTION_NAME.test(name) ? name : undefined;
}

/** Sends an answer; a request that names a `callback` gets it wrapped into a script. */
export function send(response: ServerResponse, request: DemoRequest, answer: Answer): void {
  if (answer.fault === 'silence') return;
  if (answer.fault === 'drop') {
    response.destroy();
    return;
  }
  const { status = 200, body = '', headers = {} } = answer;
  const callback = callbackOf(request);
  const { type, content } = callback
    ? { type: 'text/javascript', content: `${callback}(${JSON.stringify(body)});` }
    : encode(body);
  const allHeaders = { 'Content-Type': type, ...headers };
  if (answer.fault === 'cut') sendHalf(response, status, allHeaders, Buffer.from(content));
  else response.writeHead(status, allHeaders).end(content);
}

function sendHalf(response: ServerResponse, status: number, headers: object, content: Buffer): void {
  response.writeHead(status, { ...headers, 'Content-Length': content.length });
  response.write(content.subarray(0, content.length / 2), () => response.destroy());
}

function encode(body: unknown): { type: string; content: string | Buffer } {
  if (Buffer.isBuffer(body)) return { type: 'application/octet-stream', content: body };
  if (typeof body === 'string')
    return { type: body.startsWith('<') ? 'text/html' : 'text/plain', content: body };
  return { type: 'application/json', content: JSON.stringify(body) };
}

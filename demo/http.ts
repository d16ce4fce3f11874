import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Answer, LoggedRequest } from './steering';

/** A request as the routes read it. */
export type DemoRequest = {
  /** The method meant: a script-wrapped request names it in `verb`. */
  method: string;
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

export const json = (body: object): DemoReply => ({ body });

export const refuse = (errorText: string, status = 200): DemoReply => ({
  status,
  body: { success: false, errorText },
});

export async function readRequest(incoming: IncomingMessage): Promise<DemoRequest> {
  const [path = '', query = ''] = (incoming.url ?? '/').slice(1).split('?', 2);
  const chunks: Buffer[] = [];
  for await (const chunk of incoming) chunks.push(chunk as Buffer);
  const body = Buffer.concat(chunks);
  const isForm = incoming.headers['content-type']?.startsWith('application/x-www-form-urlencoded');
  // Frame and metadata addresses part their pairs with ";".
  const queryParameters = new URLSearchParams(query.replaceAll(';', '&'));
  return {
    method: queryParameters.get('verb') ?? incoming.method ?? 'GET',
    path,
    argument: '',
    query: queryParameters,
    data: isForm ? new URLSearchParams(body.toString()) : queryParameters,
    body,
    incoming,
  };
}

export const logged = ({ incoming, path, query, data }: DemoRequest): LoggedRequest => ({
  method: incoming.method ?? 'GET',
  path,
  query: [...query],
  form: data === query ? [] : [...data],
  headers: Object.fromEntries(Object.entries(incoming.headers).map(([name, value]) => [name, String(value)])),
});

/** Sends an answer; a request that names a `callback` gets it wrapped into a script. */
export function send(response: ServerResponse, { query }: DemoRequest, answer: Answer): void {
  if (answer.fault === 'silence') return;
  if (answer.fault === 'drop') {
    response.destroy();
    return;
  }
  const { status = 200, body = '', headers = {} } = answer;
  const callback = query.get('callback');
  const { type, content } = callback
    ? { type: 'text/javascript', content: `${callback}(${JSON.stringify(body)});` }
    : encode(body);
  response.writeHead(status, { 'Content-Type': type, ...headers }).end(content);
}

function encode(body: unknown): { type: string; content: string | Buffer } {
  if (Buffer.isBuffer(body)) return { type: 'application/octet-stream', content: body };
  if (typeof body === 'string')
    return { type: body.startsWith('<') ? 'text/html' : 'text/plain', content: body };
  return { type: 'application/json', content: JSON.stringify(body) };
}

import { once } from 'node:events';
import { get, type IncomingMessage, type ServerResponse } from 'node:http';
import { connect } from 'node:net';
import { pipeline } from 'node:stream';
import { type DemoReply, type DemoRequest, isUpgrade } from '../http';

/** The server that turns what is being worked on into what a browser understands. */
export class DevelopmentServer {
  /** @param address ends in "/" */
  constructor(private readonly address: string) {}

  async readText(path: string): Promise<string | undefined> {
    const response = await fetch(this.address + path);
    return response.ok && !isPage(response.headers.get('Content-Type')) ? response.text() : undefined;
  }

  /**
   * Hands a request on and gives the answer as it comes, with how long a browser may keep it, or why a module can't be
   * made.
   *
   * @param isThere whether the sources have a file of this name
   */
  async forward(request: DemoRequest, isThere: boolean): Promise<DemoReply | undefined> {
    if (isUpgrade(request)) return { stream: (response) => this.#tunnel(request, response) };
    const asked = get(this.#find(request), { headers: request.incoming.headers });
    const [answer]: IncomingMessage[] = await once(asked, 'response');
    if (!answer) return undefined;
    const { statusCode = 500, headers } = answer;
    const isStandIn = statusCode === 200 && isPage(headers['content-type']) && !isThere;
    if (statusCode === 404 || isStandIn) {
      answer.resume();
      return undefined;
    }
    return {
      stream: (response) => pipeline(answer, response.writeHead(statusCode, headers), ignoreEnd),
    };
  }

  /** Over this WebSocket the server tells pages what has changed. */
  #tunnel(request: DemoRequest, response: ServerResponse): void {
    const { socket, rawHeaders } = request.incoming;
    response.detachSocket(socket);
    const { hostname, port, pathname, search } = this.#find(request);
    const server = connect(Number(port), hostname);
    const headers = rawHeaders.map((part, index) => part + (index % 2 === 0 ? ': ' : '\r\n'));
    server.write(`GET ${pathname}${search} HTTP/1.1\r\n${headers.join('')}\r\n`);
    pipeline(socket, server, socket, ignoreEnd);
  }

  #find({ path, incoming }: DemoRequest): URL {
    const [query = ''] = incoming.url?.match(/\?.*/) ?? [];
    return new URL(this.address + path + query); // as a path of its own, "//host" would lead elsewhere
  }
}

/** Where it has nothing, a development server answers with its start page. */
const isPage = (type: string | null | undefined) => type?.startsWith('text/html') === true;

/** Either side may leave at any time. */
const ignoreEnd = () => {};

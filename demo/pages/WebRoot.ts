import { readdir, readFile, stat } from 'node:fs/promises';
import { extname, join, resolve, sep } from 'node:path';
import { fileURLToPath } from 'node:url';

const BUILT = fileURLToPath(new URL('../../dist/', import.meta.url));
const SOURCES = fileURLToPath(new URL('../../www/', import.meta.url));

const types: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.mp3': 'audio/mpeg',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
};

/** A development server's word on why it can't make a module is one, too. */
export type WebFile = { status: number; content: Buffer; type: string };

/**
 * The files that browsers get from the web service: what was built, or what is being worked on. Of the latter, pages and
 * texts are read as they were written, and a development server makes the modules that a browser understands.
 */
export class WebRoot {
  /** Such as "http://127.0.0.1:8080/". */
  readonly #server: string | undefined;
  readonly #folder: string;

  /** @param place a folder, or the address of a development server */
  constructor(place = BUILT) {
    const isAddress = /^https?:/.test(place);
    this.#server = isAddress ? place.replace(/\/?$/, '/') : undefined;
    this.#folder = isAddress ? SOURCES : place;
  }

  /** A text as it was written, by its path from the root. */
  async readText(path: string): Promise<string | undefined> {
    const content = await this.#read(path);
    if (content) return content.toString();
    const made = await this.#fetch(path);
    return made?.status === 200 ? made.content.toString() : undefined;
  }

  /** When a file was written, in milliseconds since 1970. */
  async timeOf(path: string): Promise<number> {
    return Math.round((await stat(join(this.#folder, path))).mtimeMs);
  }

  /** The names in a folder, none where there is no such folder. */
  async list(path: string): Promise<string[]> {
    return readdir(join(this.#folder, path)).catch(() => []);
  }

  /**
   * What a browser gets at an address.
   *
   * @param query with its "?", which tells a development server what a module is wanted for
   * @param accept tells it whether a style sheet is wanted as such, or as a module
   */
  async find(path: string, query = '', accept = '*/*'): Promise<WebFile | undefined> {
    if (this.#server) return this.#fetch(path, query, accept);
    const content = await this.#read(path);
    return content && { status: 200, content, type: types[extname(path)] ?? 'application/octet-stream' };
  }

  /** Nothing outside the folder is there, in whatever way the path leads to it. */
  async #read(path: string): Promise<Buffer | undefined> {
    const file = resolve(this.#folder, decode(path));
    if (!file.startsWith(resolve(this.#folder) + sep)) return undefined;
    return readFile(file).catch(() => undefined); // missing, a folder, or no possible name
  }

  async #fetch(path: string, query = '', accept = '*/*'): Promise<WebFile | undefined> {
    if (!this.#server) return undefined;
    const response = await fetch(this.#server + path + query, { headers: { accept } });
    const { status, headers } = response;
    const type = headers.get('Content-Type') ?? '';
    // Where it has nothing, a development server answers with its start page.
    const isStandIn = response.ok && type.startsWith('text/html') && !(await this.#read(path));
    if (status === 404 || isStandIn) return undefined;
    return { status, content: Buffer.from(await response.arrayBuffer()), type };
  }
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path; // a file may bear such a name
  }
}

import { readdir, readFile, stat } from 'node:fs/promises';
import { extname, join, resolve, sep } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { DemoReply, DemoRequest } from '../http';
import { DevelopmentServer } from './DevelopmentServer';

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

/**
 * The files that browsers get from the web service: what was built, or what is being worked on. Of the latter, pages and
 * texts are read as they were written, and a development server gives the rest.
 */
export class WebRoot {
  readonly #server: DevelopmentServer | undefined;
  readonly #folder: string;

  /** @param place a folder, or the address of a development server, such as "http://127.0.0.1:8080/" */
  constructor(place = BUILT) {
    const isAddress = /^https?:/.test(place);
    this.#server = isAddress ? new DevelopmentServer(place.replace(/\/?$/, '/')) : undefined;
    this.#folder = isAddress ? SOURCES : place;
  }

  /** A text as it was written, by its path from the root. */
  async readText(path: string): Promise<string | undefined> {
    const content = await this.#read(path);
    return content ? content.toString() : this.#server?.readText(path);
  }

  /** When a file was written, in milliseconds since 1970. */
  async timeOf(path: string): Promise<number> {
    return Math.round((await stat(join(this.#folder, path))).mtimeMs);
  }

  /** The names in a folder, none where there is no such folder. */
  async list(path: string): Promise<string[]> {
    return readdir(join(this.#folder, path)).catch(() => []);
  }

  /** What a browser gets at an address. */
  async answer(request: DemoRequest): Promise<DemoReply | undefined> {
    const content = await this.#read(request.path);
    if (this.#server) return this.#server.forward(request, content !== undefined);
    const type = types[extname(request.path)] ?? 'application/octet-stream';
    const caching = request.path.startsWith('advanced/') ? 'max-age=31536000, immutable' : 'no-cache';
    return content && { body: content, headers: { 'Content-Type': type, 'Cache-Control': caching } };
  }

  /** Nothing outside the folder is there, in whatever way the path leads to it. */
  async #read(path: string): Promise<Buffer | undefined> {
    const file = resolve(this.#folder, decode(path));
    if (!file.startsWith(resolve(this.#folder) + sep)) return undefined;
    return readFile(file).catch(() => undefined); // missing, a folder, or no possible name
  }
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path; // a file may bear such a name
  }
}

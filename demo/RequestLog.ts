import { type DemoRequest, logged } from './http';
import type { LoggedRequest } from './RequestSteering';

/** Clients that poll pictures for days must not fill the memory. */
const KEPT_REQUESTS = 10_000;

/** The requests that have arrived, oldest first. */
export class RequestLog {
  #requests: LoggedRequest[] = [];

  /** The result is still to be told how the request ends. */
  note(request: DemoRequest): LoggedRequest {
    const entry = logged(request);
    this.#requests.push(entry);
    if (this.#requests.length > 2 * KEPT_REQUESTS) this.#requests = this.#requests.slice(-KEPT_REQUESTS);
    return entry;
  }

  /** All of them, or those of one path. */
  list(path?: string): LoggedRequest[] {
    return path === undefined ? this.#requests : this.#requests.filter((request) => request.path === path);
  }

  forget(): void {
    this.#requests = [];
  }
}

import type { Id } from './Id';

/**
 * The requests of a path, relative to the web service's address. "*" stands for all paths. With further conditions,
 * only those of one method, or those that name one recorder, by its id or a session, one camera, one security device or
 * one action. The path of timelines also gives single frames, with the action "frame"; those without an action have "".
 * Where requests of a path name no action, what they ask for counts as one, as in `{ path: urls.audio, action: 'listen' }`:
 * - `urls.audio`: "listen", "talk" or "list"
 * - `urls.map`: "picture" or "list"
 * - `urls.ptz`: "move", "stop", "preset", "speed", or "list" for the presets
 * - `urls.digitalPtz`: "make", "canMove", "show" for a rectangle that is set, "read" for one that is read, "delete"
 * - `urls.videoexport`: "start", "status", "download", "finish", or "list" for the formats
 * A path that ends in "/*" stands for all that lie right below it: `eventmonitoring.web/profiles` lists profiles, and
 * `eventmonitoring.web/profiles/*` checks one.
 * `parameter` is the name of one that must come along: "name" tells a camera's new name from its new on-screen text, which
 * has "position".
 */
export type SteeredRequests =
  | string
  | {
      path: string;
      method?: string;
      recorder?: Id;
      camera?: Id;
      device?: Id;
      action?: string;
      parameter?: string;
    };

/** What a request is answered instead of the path's own reply. */
export type Answer = {
  status?: number;
  /** A text goes out as it is, anything else as JSON. */
  body?: unknown;
  headers?: Record<string, string>;
  /**
   * `drop` closes the connection without a reply, `silence` never answers. `cut` closes it after half of the body,
   * which is the path's own unless one is given.
   */
  fault?: 'drop' | 'silence' | 'cut';
  /** The path's own reply, but with its lists empty, with the first element or the first half of each, or without them. */
  lists?: 'empty' | 'first' | 'half' | 'missing';
  /** A proxy gives it: pages of other origins can't read it, unless the web service has `anyOrigin`. */
  isFromProxy?: boolean;
  /** The path does its work all the same, and only its reply is lost to this one. */
  isCarriedOut?: boolean;
};

/** One request as it arrived, in a form that a test can compare. */
export type LoggedRequest = {
  method: string;
  /** By what the client has reached the web service, such as "https://10.0.0.4:8443". */
  origin: string;
  /** Relative to the web service's address, without the query. */
  path: string;
  query: [name: string, value: string][];
  form: [name: string, value: string][];
  headers: Record<string, string>;
  /** When it arrived, in milliseconds since 1970. */
  time: number;
  /** When the whole answer was sent, or the client had gone away; missing until then, and for a WebSocket. */
  endedAt?: number;
  /** The client went away before it had its answer. */
  isGivenUp: boolean;
};

/**
 * What a demo web service answers, when, and what it was asked. Of several orders for a request, the one with the most
 * conditions counts; those for "*" come last. The request for a WebSocket is steered like any other, and every answer
 * refuses it.
 */
export type RequestSteering = {
  /** Answers the next of these requests with these answers, one after the other; the last one stays. */
  answer(which: SteeredRequests, ...answers: Answer[]): void;
  /**
   * The same for the next of these requests alone, such as `{ fault: 'cut', isCarriedOut: true }` for a change whose reply is
   * lost. After a `drop` a browser may send it once more by itself.
   */
  answerOne(which: SteeredRequests, answer: Answer): void;
  /** Lets each of these requests wait this many milliseconds before it is answered. */
  delay(which: SteeredRequests, milliseconds: number): void;
  /** Keeps these requests waiting until they are released. */
  hold(which: SteeredRequests): void;
  /** Answers the held requests, and ends all orders for these requests or for some of them. */
  release(which: SteeredRequests): void;
  /** Answers the one of the held requests that has waited longest. The others, and those to come, wait on. */
  releaseOne(which: SteeredRequests): void;
  /** Answers the next of these requests as things are when it comes, but keeps the answer until it is released. */
  seizeOne(which: SteeredRequests): void;
  /** The requests so far, oldest first; only those of one path when it is given. */
  requests(path?: string): LoggedRequest[];
  forgetRequests(): void;
};

import type { Kzweb } from './index';
import { isRefusal, type Reply, readRecord } from './replies';
import type { Callback } from './requests';

/** What a call knows that its reply doesn't tell, such as the recorder that was asked. */
export type Context = Readonly<Record<string, unknown>>;

const contexts = new WeakMap<Element, Context>();

/**
 * Of the call whose reply is running: of two at once, each reply belongs to what its own one has named.
 *
 * @param substitute stands for it where the page makes its calls with a function of its own
 */
export function contextOfReply(substitute: Context = {}): Context {
  const { currentScript: script } = document;
  return (script && contexts.get(script)) ?? substitute;
}

/** A call as a script element: a page on another site can read no other reply. */
export class ndCall {
  target = '';
  context: Context = {};

  setTarget(address: string): void {
    this.setTargetAndCb(address, 'kzweb.funcCB');
  }

  /** @param handler the function of the page that the reply calls, by its name */
  setTargetAndCb(address: string, handler: string): void {
    this.setTargetOnly(extend(address, `callback=${handler}`));
  }

  setTargetOnly(address: string): void {
    this.target = extend(address, `${Date.now()}`); // no cache may answer
  }

  setFunction(receive: (reply: unknown) => void): void {
    kzweb.funcCB = receive;
  }

  /** The script of the call before goes, but a reply that is under way to it is still run. */
  makeCall(): void {
    document.body.querySelector(`#${CSS.escape(kzweb.nodeID)}`)?.remove();
    const script = document.createElement('script');
    script.id = kzweb.nodeID;
    contexts.set(script, this.context);
    document.body.append(script);
    script.src = this.target;
  }
}

const extend = (address: string, item: string) => `${address}${address.includes('?') ? ';' : '?'}${item}`;

/** Receives the replies of one kind. It holds the callback of the last call alone, which gets all that come. */
export type Handler = ((reply: unknown) => void) & { cb?: Callback };

type HandlerName = {
  [Name in keyof Kzweb]: Name extends `process${string}` ? Name : never;
}[keyof Kzweb];

/** @param read gives what the callback is told; it gets -1 for a refusal */
export function createHandler(read: (reply: Reply, context: Context) => unknown[]): Handler {
  return createTextHandler((reply, context) => {
    const record = readRecord(reply);
    return record ? read(record, context) : [-1];
  });
}

/** The same for replies that may be a bare text or number. */
export function createTextHandler(read: (reply: unknown, context: Context) => unknown[]): Handler {
  const handler: Handler = (reply) => {
    const context = { ...handler, ...contextOfReply() };
    handler.cb?.(...(isRefusal(reply) ? [-1] : read(reply, context)));
  };
  return handler;
}

export function requireCallback(callback: unknown): asserts callback is Callback {
  if (typeof callback !== 'function') {
    throw new Error('Need to define a callback if this is cross-domain.');
  }
}

/** Asks a web service on another site. The result goes to the callback alone. */
export function askOtherSite(name: HandlerName, path: string, callback: unknown, context: Context = {}): 2 {
  requireCallback(callback);
  Object.assign(kzweb[name], { cb: callback, ...context });
  const call = new kzweb.ndCall();
  call.context = context;
  call.setTargetAndCb(`${kzweb.targetHost}${path}`, `kzweb.${name}`);
  call.makeCall();
  return 2;
}

/** Posts a form to a web service on another site. Nobody can read the reply. */
export function XSSPost(url: string, parameters: Readonly<Record<string, string | number>>): void {
  const frame = document.createElement('iframe');
  frame.name = `kzweb${kzweb.genRand()}`;
  frame.hidden = true;
  const form = document.createElement('form');
  Object.assign(form, { action: url, method: 'post', target: frame.name, hidden: true });
  for (const [name, value] of Object.entries(parameters)) {
    const input = document.createElement('input');
    Object.assign(input, { name, value });
    form.append(input);
  }
  document.body.append(frame, form);
  form.submit();
  form.remove();
  frame.addEventListener('load', () => {
    const isStillEmpty = frame.contentDocument?.URL === 'about:blank';
    if (!isStillEmpty) frame.remove();
  });
}

import { log } from '../Logging';

/** The wait before a further attempt grows up to that of the sixth. */
const MAX_RECONNECT_ATTEMPTS = 5;

/** Milliseconds by which the wait grows. */
const RECONNECT_SLOT_TIME = 1000;

/** Milliseconds after which an open socket is no chance success: a busy web service may accept one and close it. */
const STEADY_TIME = 1000;

type Listeners = {
  onOpen(): void;
  /** The socket has closed. Whatever was under way is lost. */
  onCut(): void;
  onMessage(data: unknown): void;
  /** No socket has opened in time, and none will be tried any more. */
  onTimeout(): void;
};

/** One socket at a time, opened anew whenever it closes, until `close` is called. */
export class ReconnectingSocket {
  state: 'opening' | 'connected' | 'reconnecting';
  readonly #url: string;
  readonly #listeners: Listeners;
  /** Ends all that listens to the socket. */
  #listening = new AbortController();
  #socket: WebSocket | undefined;
  #attempts = 0;
  #connection: 'awaited' | 'seen' | 'givenUp' = 'awaited';
  #reconnectTimer: number | undefined;
  #steadyTimer: number | undefined;
  readonly #timeoutTimer: number | undefined;

  /**
   * @param isRenewal whether there was a connection before
   * @param timeout milliseconds in which a first socket must have opened; without it, any time will do
   */
  constructor(url: string, listeners: Listeners, isRenewal: boolean, timeout?: number) {
    this.#url = url;
    this.#listeners = listeners;
    this.state = isRenewal ? 'reconnecting' : 'opening';
    if (timeout) this.#timeoutTimer = window.setTimeout(() => this.#onTimeout(), timeout);
    this.#open();
  }

  /** Throws while the socket isn't open. */
  send(frame: ArrayBuffer): void {
    // A socket that is closing takes everything, and sends nothing.
    if (this.#socket?.readyState !== WebSocket.OPEN) throw new Error('The socket is not open.');
    this.#socket.send(frame);
  }

  /** What comes is understood, so the connection is a good one. */
  confirm(): void {
    this.#attempts = 0;
  }

  close(): void {
    this.#listening.abort();
    this.#socket?.close();
    for (const timer of [this.#reconnectTimer, this.#steadyTimer, this.#timeoutTimer]) clearTimeout(timer);
  }

  #open(): void {
    log(`Initializing WebSocket: ${this.#url}`);
    this.#listening = new AbortController();
    const { signal } = this.#listening;
    try {
      const socket = new WebSocket(this.#url);
      socket.binaryType = 'arraybuffer';
      socket.addEventListener('open', () => this.#onOpen(), { signal });
      socket.addEventListener('message', ({ data }) => this.#listeners.onMessage(data), { signal });
      socket.addEventListener('close', (event) => this.#onClose(event), { signal });
      this.#socket = socket;
    } catch {
      // The browser refuses the address itself, as that of a plain socket on a page with HTTPS.
      this.#reconnectTimer = window.setTimeout(() => this.#onClose(new CloseEvent('close')));
    }
  }

  #onOpen(): void {
    log('WebsocketHandler::onOpen');
    if (this.#connection === 'awaited') this.#connection = 'seen';
    this.state = 'connected';
    this.#steadyTimer = window.setTimeout(() => this.confirm(), STEADY_TIME);
    this.#listeners.onOpen();
  }

  #onClose({ reason, code, wasClean }: CloseEvent): void {
    log(`WebsocketHandler::onClose: reason=${reason}, code=${code}, wasClean=${wasClean}`);
    clearTimeout(this.#steadyTimer);
    this.state = 'reconnecting';
    if (this.#connection !== 'givenUp') {
      const delay = calculateNextReconnectDelay(this.#attempts);
      log(`Reconnect attempts: ${this.#attempts}, reconnecting in ${delay}`);
      this.#attempts++;
      this.#reconnectTimer = window.setTimeout(() => this.#open(), delay);
    }
    this.#listeners.onCut();
  }

  #onTimeout(): void {
    if (this.#connection !== 'awaited') return;
    this.#connection = 'givenUp';
    clearTimeout(this.#reconnectTimer);
    this.#listeners.onTimeout();
  }
}

/** A random wait, so that the clients of a web service that has started again don't all come at once. */
export function calculateNextReconnectDelay(attempts: number): number {
  const slots = 2 ** Math.min(attempts, MAX_RECONNECT_ATTEMPTS) - 1;
  return Math.floor(Math.random() * slots) * RECONNECT_SLOT_TIME;
}

const waiting: (() => void)[] = [];

// Not a timer: browsers hold back a timer that a chain of timers has set, and a later call would overtake it.
const { port1, port2 } = new MessageChannel();
port1.onmessage = () => waiting.shift()?.();

/** Calls after the current turn of the event loop: each call in a turn of its own, in the order in which they came. */
export function runLater(call: () => void): void {
  waiting.push(call);
  port2.postMessage(null);
}

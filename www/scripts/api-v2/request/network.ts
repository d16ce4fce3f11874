/*
 * Whoever has the address of a web service in one network may not be there in the next one, and somebody else may. So whatever waits for
 * its turn or for an answer ends with the network in which it was asked, and isn't sent once more, neither by this library nor by the
 * browser. Commands and log-outs leave all the same. Pages that never leave their network needn't call any of this.
 */

let network = new AbortController();

/** What a device that sleeps has left, and until when it counts as the same network. */
let left: { network: AbortController; until: number; timer: ReturnType<typeof setTimeout> } | undefined;

/** Those who wait until the device is awake. */
const waiting: (() => void)[] = [];

/** Aborted when the device leaves its network, and while it sleeps. */
export const getNetwork = (): AbortSignal => network.signal;

/** A device that sleeps has the next one when it wakes up. */
export function changeNetwork(): void {
  if (left) {
    left.network.abort();
    return;
  }
  network.abort();
  network = new AbortController();
}

/**
 * The device may wake up in another network.
 * @param patience milliseconds in which what is on its way may still be answered, and after which it ends
 */
export function fallAsleep(patience: number): void {
  if (left) return;
  const before = network;
  left = {
    network: before,
    until: Date.now() + patience,
    timer: setTimeout(() => before.abort(), patience),
  };
  network = new AbortController();
  network.abort();
}

/** Goes on as before after a moment, so that no log-in is sent twice. */
export function wakeUp(): void {
  if (!left) return;
  clearTimeout(left.timer);
  if (Date.now() >= left.until) left.network.abort(); // no timer runs while a device sleeps
  network = left.network.signal.aborted ? new AbortController() : left.network;
  left = undefined;
  for (const proceed of waiting.splice(0)) proceed();
}

/** Resolves once the device is awake. */
export const untilAwake = (): Promise<void> =>
  left ? new Promise((resolve) => void waiting.push(resolve)) : Promise.resolve();

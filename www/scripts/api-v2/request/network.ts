/*
 * Whoever has the address of a web service in one network may not be there in the next one, and somebody else may. So whatever waits for
 * its turn or for an answer ends with the network in which it was asked, and isn't sent once more, neither by this library nor by the
 * browser. Commands and log-outs leave all the same. Pages that never leave their network needn't call any of this.
 */

let network = new AbortController();

/** Ends what is still on its way in the network that was left last. */
let endLeft = () => {};

/** Those who wait until there is a network again. */
const waiting: (() => void)[] = [];

/** Aborted when the device leaves its network, and while it sleeps. */
export const getNetwork = (): AbortSignal => network.signal;

/** @param patience milliseconds for what is just being answered */
export function leaveNetwork(patience = 0): void {
  endLeft();
  const left = network;
  endLeft = () => left.abort();
  network = new AbortController();
  network.abort();
  if (patience === 0) endLeft();
  else setTimeout(endLeft, patience);
}

export function enterNetwork(): void {
  endLeft(); // a phone that slept has kept no time
  network = new AbortController();
  for (const proceed of waiting.splice(0)) proceed();
}

/** Resolves once the device is awake, and in a network. */
export const untilInNetwork = (): Promise<void> =>
  network.signal.aborted ? new Promise((resolve) => void waiting.push(resolve)) : Promise.resolve();

/* By itself, since the first screen listens to it, and needs no sound of an alarm yet. */

const listeners = new Set<() => void>();

/** Calls whenever the sound of an alarm needs the permission to play, until the returned function is called. */
export function listenToLockedSounds(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function tellLockedSound(): void {
  for (const listener of listeners) listener();
}

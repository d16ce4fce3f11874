let last = Promise.resolve();

/**
 * Waits for the one turn that all those share who got no answer the last time. So a silent system keeps no more than one
 * connection busy, and the others play on.
 * @returns ends the turn
 */
export async function takeSharedTurn(signal: AbortSignal): Promise<() => void> {
  let end = () => {};
  const before = last;
  last = new Promise((resolve) => {
    end = resolve;
  });
  await before;
  if (signal.aborted) end();
  signal.throwIfAborted();
  return end;
}

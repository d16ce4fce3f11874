import { useLayoutEffect, useState } from 'react';

type Outcomes = { onSuccess?: () => void; onFailure: (reason: unknown) => void };

/** Work that a dialog's button begins. It is called off when the dialog goes, and nobody hears of it after that. */
export function useAttempt() {
  const [running, setRunning] = useState<AbortController>();
  // With the drawing, not after it: the work may be about to end.
  useLayoutEffect(() => () => running?.abort(), [running]);

  async function run(work: (signal: AbortSignal) => Promise<void>, { onSuccess, onFailure }: Outcomes) {
    const attempt = new AbortController();
    setRunning(attempt);
    try {
      await work(attempt.signal);
      if (!attempt.signal.aborted) onSuccess?.();
    } catch (reason) {
      if (!attempt.signal.aborted) onFailure(reason);
    }
    setRunning(undefined);
  }

  return { isRunning: running !== undefined, run, cancel: () => running?.abort() };
}

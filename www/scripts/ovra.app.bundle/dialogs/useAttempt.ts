import { useLayoutEffect, useState } from 'react';

type Outcomes<Result> = { onSuccess?: (result: Result) => void; onFailure: (reason: unknown) => void };

/** Work that a dialog's button begins. It is called off when the dialog goes, and nobody hears of it after that. */
export function useAttempt() {
  const [running, setRunning] = useState<AbortController>();
  // With the drawing, not after it: the work may be about to end.
  useLayoutEffect(() => () => running?.abort(), [running]);

  async function run<Result>(
    work: (signal: AbortSignal) => Promise<Result>,
    { onSuccess, onFailure }: Outcomes<Result>,
  ) {
    const attempt = new AbortController();
    setRunning(attempt);
    try {
      const result = await work(attempt.signal);
      if (!attempt.signal.aborted) onSuccess?.(result);
    } catch (reason) {
      if (!attempt.signal.aborted) onFailure(reason);
    }
    setRunning((current) => (current === attempt ? undefined : current));
  }

  /** The next attempt needn't wait for what was called off, which may take long to end. */
  const cancel = () => {
    running?.abort();
    setRunning(undefined);
  };
  return { isRunning: running !== undefined, run, cancel };
}

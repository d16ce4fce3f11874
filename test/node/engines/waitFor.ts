import { setTimeout as sleep } from 'node:timers/promises';

/** Milliseconds; for machines that do much else meanwhile. */
export const PATIENCE = 30_000;
const PAUSE = 50;

/** Tries until it gets something, and gives that. A try that fails counts as one that got nothing. */
export async function waitFor<Result>(
  wanted: string,
  attempt: () => Result | Promise<Result>,
  patience = PATIENCE,
): Promise<NonNullable<Result>> {
  const deadline = Date.now() + patience;
  let cause: unknown;
  while (Date.now() < deadline) {
    try {
      const result = await attempt();
      if (result) return result;
    } catch (error) {
      cause = error;
    }
    await sleep(PAUSE);
  }
  throw new Error(`Waited in vain for ${wanted}.`, { cause });
}

/**
 * Makes work that is asked for again and again run one round at a time, and no more often than once in a period. However
 * often it is asked for meanwhile, one more round follows.
 * @param period in milliseconds
 */
export function inRounds(period: number, work: () => Promise<void>): () => void {
  let isRunning = false;
  let isWanted = false;
  return async () => {
    isWanted = true;
    if (isRunning) return;
    isRunning = true;
    while (isWanted) {
      isWanted = false;
      await Promise.all([work(), new Promise((resolve) => setTimeout(resolve, period))]);
    }
    isRunning = false;
  };
}

import { followUntil } from './followUntil';

/**
 * Waits until something is true that stores tell.
 *
 * @param patience milliseconds after which the wait ends in any case
 */
export const untilTrue = (isTrue: () => boolean, patience: number): Promise<void> =>
  new Promise((resolve) => {
    let isTimeUp = false;
    const timer = setTimeout(() => {
      isTimeUp = true;
      lookAnew();
    }, patience);
    const lookAnew = followUntil(
      () => isTimeUp || isTrue() || undefined,
      () => {
        clearTimeout(timer);
        resolve();
      },
    );
  });

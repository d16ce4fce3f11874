import type * as KZWEB2 from '../../../api-v2';
import { untilStartLeavesTime } from '../../utils/untilThereIsTime';

/** Milliseconds between two recorders. To bring one up keeps the page busy for a while. */
const PAUSE = 50;

/** The same until there is a first picture, which needs most of the time of a slow phone. */
const LONG_PAUSE = 250;

/**
 * Begins with the recorders of a web service as they come, at intervals. None waits for what another one answers. The returned
 * function ends what `begin` has begun.
 */
export function beginOneByOne({ service }: KZWEB2.Server, begin: () => () => void): () => void {
  let state: 'waiting' | 'begun' | 'over' = 'waiting';
  let end: (() => void) | undefined;
  const start = () => {
    state = 'begun';
    end = begin();
  };
  let timer = setTimeout(start, takeTurn(service, LONG_PAUSE));
  void untilStartLeavesTime().then(() => {
    if (state !== 'waiting') return;
    clearTimeout(timer);
    timer = setTimeout(start, takeTurn(service, PAUSE));
  });
  return () => {
    state = 'over';
    clearTimeout(timer);
    end?.();
  };
}

/** For each pause, when the next recorder of a web service may begin. */
const nextTimes = {
  [PAUSE]: new WeakMap<KZWEB2.Service, number>(),
  [LONG_PAUSE]: new WeakMap<KZWEB2.Service, number>(),
};

/** Gives the milliseconds until the next turn, which is taken with that. */
function takeTurn(service: KZWEB2.Service, pause: typeof PAUSE | typeof LONG_PAUSE): number {
  const now = performance.now();
  const time = Math.max(now, nextTimes[pause].get(service) ?? 0);
  nextTimes[pause].set(service, time + pause);
  return time - now;
}

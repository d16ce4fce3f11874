import { keepCalling } from './keepCalling';

/**
 * Calls back once in every interval for each member of a list, spread over it: what goes to sixty recorders at the same moment
 * holds up all else. The first call comes after an interval. The returned function ends that.
 *
 * @param list gives the members as they are at the beginning of each interval
 */
export function keepCallingEach<Member>(
  list: () => readonly Member[],
  callback: (member: Member) => unknown,
  interval: number,
): () => void {
  let waiting: Member[] = [];
  let endRound = () => {};
  const callNext = () => {
    for (const member of waiting.splice(0, 1)) callback(member);
    if (waiting.length === 0) endRound();
  };
  const beginRound = () => {
    endRound();
    for (const late of waiting) callback(late); // timers may have been held back
    waiting = [...list()];
    if (waiting.length > 1) endRound = keepCalling(callNext, interval / waiting.length);
    callNext();
  };
  const end = keepCalling(beginRound, interval);
  return () => {
    end();
    endRound();
  };
}

import { sleep } from '../../timing/sleep';
import { frameIntervalOf, mayHaveVideoAt } from '../../timing/sourceTimes';
import { POSTPONEMENT, RECORDED } from '../../tuning';
import type { Task } from '../Engine';
import { FrameSchedule } from './FrameSchedule';
import { fetchJpeg } from './fetchJpeg';
import { RequestPace } from './RequestPace';

/** Asks for recorded frames by their times, ahead of the playback time, and shows each when its time has come. */
export async function playRecordedJpeg(task: Task): Promise<void> {
  const { speed, signal } = task;
  const schedule = new FrameSchedule(task);
  const pace = new RequestPace(frameIntervalOf(task.source), speed);

  const fetchNext = async (onTurn = () => {}) => {
    let [time, askedAt] = [Number.NEGATIVE_INFINITY, 0];
    const takeTime = () => {
      // What is sent again asks for the same frame, unless that is over: the playback time may wait for it.
      if (time < task.now()) time = pace.takeNext(task.now());
      askedAt = performance.now();
      onTurn();
      return time;
    };
    let jpeg = await fetchJpeg(task, takeTime);
    pace.noteAnswer(performance.now() - askedAt);
    // Those after it will hardly be there either, so nobody asks for them meanwhile.
    while (jpeg === 'notYet' && (time - task.now()) / speed > POSTPONEMENT.firstPause) {
      await sleep(POSTPONEMENT.firstPause, signal);
      jpeg = await fetchJpeg(task, takeTime);
    }
    schedule.add({ jpeg, time });
  };

  // The first frame goes alone: every player of the group gets its picture before any asks ahead. Where nothing is
  // recorded, there is nothing to wait for.
  if (mayHaveVideoAt(task.source, task.now())) await fetchNext();
  else schedule.add({ jpeg: undefined, time: pace.takeNext(task.now()) });
  if (speed === 0) return;

  const underWay = new Set<Promise<unknown>>();
  while (!signal.aborted) {
    if (underWay.size >= RECORDED.requestsPerPlayer) await Promise.race(underWay);
    while (pace.getWait(task.now()) > 0) await sleep(pace.getWait(task.now()), signal);
    // Which frame comes after this one is known once it has its turn.
    await new Promise<void>((onTurn) => {
      const fetching = fetchNext(onTurn)
        .catch(task.fail)
        .finally(() => {
          underWay.delete(fetching);
          onTurn();
        });
      underWay.add(fetching);
    });
  }
}

import { takeTurn } from '../../network/takeTurn';
import { sleep } from '../../timing/sleep';
import { frameIntervalOf, mayHaveVideoAt } from '../../timing/sourceTimes';
import { RECORDED } from '../../tuning';
import type { Task } from '../Engine';
import { FrameSchedule } from './FrameSchedule';
import { fetchJpeg } from './fetchJpeg';
import { RequestPace } from './RequestPace';

/** Asks for recorded frames by their times, ahead of the playback time, and shows each when its time has come. */
export async function playRecordedJpeg(task: Task): Promise<void> {
  const { speed, signal } = task;
  const { src } = task.source;
  const schedule = new FrameSchedule(task);
  const pace = new RequestPace(frameIntervalOf(task.source), speed);

  const fetchNext = async (endTurn: () => void) => {
    const time = pace.takeNext(task.now());
    const askedAt = performance.now();
    const jpeg = mayHaveVideoAt(task.source, time) ? await fetchJpeg(task, time) : undefined;
    endTurn();
    pace.noteAnswer(performance.now() - askedAt);
    schedule.add({ jpeg, time });
  };

  // The first frame goes alone: every player of the group gets its picture before any asks ahead. Where nothing is
  // recorded, there is nothing to wait for.
  const endFirstTurn = await (mayHaveVideoAt(task.source, task.now()) ? takeTurn(src, signal) : () => {});
  await fetchNext(endFirstTurn);
  if (speed === 0) return;

  const underWay = new Set<Promise<unknown>>();
  for (;;) {
    if (underWay.size >= RECORDED.requestsPerPlayer) await Promise.race(underWay);
    while (pace.getWait(task.now()) > 0) await sleep(pace.getWait(task.now()), signal);
    const fetching = fetchNext(await takeTurn(src, signal))
      .catch(task.fail)
      .finally(() => underWay.delete(fetching));
    underWay.add(fetching);
  }
}

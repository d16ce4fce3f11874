import { sleep } from '../../timing/sleep';
import { frameIntervalOf } from '../../timing/sourceTimes';
import type { Task } from '../Engine';
import { fetchJpeg } from './fetchJpeg';
import { JpegViewer } from './JpegViewer';

/** Asks for the present frame again and again: one request at a time, and no faster than the camera makes frames. */
export async function playPolledJpeg(task: Task): Promise<void> {
  const { signal } = task;
  const viewer = new JpegViewer(task);
  task.noteUndated();
  const interval = frameIntervalOf(task.source);
  let due = 0;
  // All players keep the same beat, so that the radio and the screen can rest in between. A timer may be a hair early.
  const keepBeat = () => {
    due = (Math.floor((performance.now() + 1) / interval) + 1) * interval;
    return undefined;
  };
  for (;;) {
    const jpeg = await fetchJpeg(task, keepBeat);
    if (jpeg === 'notYet') return task.postpone();
    viewer.show(jpeg, task.now());
    if (task.speed === 0) return;
    await sleep(due - performance.now(), signal);
  }
}

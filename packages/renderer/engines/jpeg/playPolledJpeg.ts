import { takeTurn } from '../../network/takeTurn';
import { sleep } from '../../timing/sleep';
import { frameIntervalOf, mayHaveVideoAt } from '../../timing/sourceTimes';
import type { Task } from '../Engine';
import { fetchJpeg } from './fetchJpeg';
import { JpegViewer } from './JpegViewer';

/** Asks for the present frame again and again: one request at a time, and no faster than the camera makes frames. */
export async function playPolledJpeg(task: Task): Promise<void> {
  const { source, signal } = task;
  const viewer = new JpegViewer(task);
  const interval = frameIntervalOf(source);
  for (;;) {
    const endTurn = await takeTurn(source.src, signal);
    // All players keep the same beat, so that the radio and the screen can rest in between. A timer may be a hair early.
    const due = (Math.floor((performance.now() + 1) / interval) + 1) * interval;
    const jpeg = mayHaveVideoAt(source, task.now()) ? await fetchJpeg(task) : undefined;
    endTurn();
    viewer.show(jpeg, task.now());
    if (task.speed === 0) return;
    await sleep(due - performance.now(), signal);
  }
}

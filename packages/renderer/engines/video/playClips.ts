import { StreamFailure } from '../../network/StreamFailure';
import type { SearchSourceRange } from '../../Source';
import { sleep } from '../../timing/sleep';
import { patienceWith, rangeAt } from '../../timing/sourceTimes';
import { Watchdog } from '../../timing/Watchdog';
import { CLIPS, PATIENCE } from '../../tuning';
import type { Task } from '../Engine';
import { Clip } from './Clip';

/** Plays the MP4 clip of a cloud archive whose range holds the playback time, and has the next one ready. */
export async function playClips(task: Task): Promise<void> {
  const { source, speed, signal } = task;
  const patience = patienceWith(source, PATIENCE.silence);
  const silence = new Watchdog(patience, signal, () => task.fail(new StreamFailure('timeout')));
  const clips = new Map<SearchSourceRange, Clip>();
  const keepOpen = (ranges: readonly (SearchSourceRange | undefined)[]) => {
    for (const [range, clip] of clips) {
      if (ranges.includes(range)) continue;
      clip.close();
      clips.delete(range);
    }
    for (const range of ranges) {
      if (range && !clips.has(range)) clips.set(range, new Clip(task, range, () => silence.feed()));
    }
  };
  signal.addEventListener('abort', () => keepOpen([]));

  for (;;) {
    const now = task.now();
    const range = rangeAt(source, now);
    const coming = source.ranges?.find(({ start }) => now < +start && +start <= now + CLIPS.preload * speed);
    keepOpen([range, coming]);
    const clip = range && clips.get(range);
    if (clip?.hasVideoAt(now)) {
      clip.follow();
    } else {
      silence.feed();
      task.showNothing();
    }
    const untilEnd = range && speed > 0 ? (range.end.getTime() + 1 - now) / speed : CLIPS.checkInterval;
    await sleep(Math.min(CLIPS.checkInterval, untilEnd), signal);
  }
}

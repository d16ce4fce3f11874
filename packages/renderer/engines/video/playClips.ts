/*
 * Runs a loop that looks up the range at the playback time, keeps a `Clip` open for it and perhaps
 * for the one after it, and tells the present one to follow. Progress of the clips feeds a
 * watchdog, which fails the task after too long a silence.
 */
import { StreamFailure } from '../../network/StreamFailure';
import type { SearchSourceRange } from '../../Source';
import { sleep } from '../../timing/sleep';
import { patienceWith, rangeAfter, rangeAt } from '../../timing/sourceTimes';
import { Watchdog } from '../../timing/Watchdog';
import { CLIPS, PATIENCE } from '../../tuning';
import type { Task } from '../Engine';
import { Clip } from './Clip';

/** Plays the MP4 clip of a cloud archive whose range holds the playback time, and has the next one ready. */
export async function playClips(task: Task): Promise<void> {
  const { speed, signal } = task;
  const patience = patienceWith(task.source, PATIENCE.silence);
  const silence = new Watchdog(patience, signal, () => task.fail(new StreamFailure('timeout')));
  /** By their starts. */
  const clips = new Map<number, Clip>();
  // Closes what is no longer wanted before it opens what is new; a clip whose start is still
  // listed stays as it is, with its loaded data.
  const keepOpen = (ranges: readonly SearchSourceRange[]) => {
    for (const [start, clip] of clips) {
      if (ranges.some((range) => range.start.getTime() === start)) continue;
      clip.close();
      clips.delete(start);
    }
    for (const range of ranges) {
      const start = range.start.getTime();
      if (!clips.has(start)) clips.set(start, new Clip(task, range, () => silence.feed()));
    }
  };
  signal.addEventListener('abort', () => keepOpen([]));

  for (;;) {
    const now = task.now();
    const range = rangeAt(task.source, now);
    const next = rangeAfter(task.source, now);
    // The lead grows with the speed, so that the time left for loading stays the same.
    const isNear = next && next.start.getTime() <= now + CLIPS.preload * speed;
    keepOpen([...(range ? [range] : []), ...(isNear ? [next] : [])]);
    const clip = range && clips.get(range.start.getTime());
    if (clip?.hasVideoAt(now)) {
      clip.follow();
    } else {
      // A gap in the recording is no silence of the archive.
      silence.feed();
      task.showNothing();
    }
    // Wakes just past the end of the range: with 299 ms left at speed 2, after (299 + 1) / 2 = 150
    // ms, unless the regular check comes sooner.
    const untilEnd = range && speed > 0 ? (range.end.getTime() + 1 - now) / speed : CLIPS.checkInterval;
    await sleep(Math.min(CLIPS.checkInterval, untilEnd), signal);
  }
}

import { request } from '../../network/request';
import type { Source } from '../../Source';
import { mayHaveVideoAt, patienceWith, rangeAfter } from '../../timing/sourceTimes';
import { PATIENCE } from '../../tuning';
import type { Task } from '../Engine';
import { readJpeg } from './readJpeg';

/** Milliseconds. */
const LISTED_IN = 1000;

/** A frame; none where nothing is recorded, or where it has yet to come. */
export type Answer = Blob | undefined | 'notYet';

/**
 * One frame of a task's candidate.
 *
 * @param takeTime is called with each turn, and gives the time to ask for; nothing for the present frame
 */
export async function fetchJpeg(task: Task, takeTime: () => number | undefined): Promise<Answer> {
  const { source } = task;
  let time: number | undefined;
  let mayCome = false;
  const jpeg = await ask(task, () => {
    time = takeTime();
    const isListed = mayHaveVideoAt(source, time ?? task.now());
    mayCome = isListed && task.isRetrieving(); // the last frame may come while the answer is on its way
    return isListed ? addressOf(task, time) : undefined;
  });
  if (jpeg || !mayCome) return jpeg;
  const later = time === undefined ? undefined : findLater(source, time);
  const isPassed = later !== undefined && (await ask(task, () => addressOf(task, later))) !== undefined;
  return isPassed ? ask(task, () => addressOf(task, time)) : 'notYet'; // it may have come just before the later one
}

function ask({ source, signal }: Task, getAddress: () => string | undefined): Promise<Blob | undefined> {
  const options = { timeout: patienceWith(source, PATIENCE.silence), signal, getAddress };
  return request(source.src, options, readJpeg);
}

/**
 * A time whose frame tells whether the one before may still come, since they come in their order. Recordings are listed in whole
 * seconds, and so their first and their last second may lack some.
 */
function findLater(source: Source, time: number): number | undefined {
  const later = time + LISTED_IN;
  if (mayHaveVideoAt(source, later)) return later;
  const next = rangeAfter(source, time);
  return next && next.start.getTime() + LISTED_IN;
}

function addressOf({ source, screen }: Task, time: number | undefined): string {
  const isTranscoded = source.key === 'http-polling-transcoded-jpeg';
  const size = isTranscoded ? screen.getWantedSize(source) : undefined;
  const fields = {
    time: time === undefined ? undefined : new Date(time).toISOString().replace('.000Z', 'Z'),
    // The address of a live candidate names its quality itself.
    q: isTranscoded && !/[?&]q=/.test(source.src) ? source.quality : undefined,
    w: size?.width,
    h: size?.height,
    _: Date.now(),
  };
  const pairs = Object.entries(fields).filter(([, value]) => value !== undefined);
  return [source.src, ...pairs.map((pair) => pair.join('='))].join('&');
}

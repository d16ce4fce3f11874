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
  const jpeg = await ask(task, source, () => {
    time = takeTime();
    const isListed = mayHaveVideoAt(source, time ?? task.now());
    mayCome = isListed && task.isRetrieving(); // the last frame may come while the answer is on its way
    return isListed ? addressOf(task, source, time) : undefined;
  });
  if (jpeg || !mayCome) return jpeg;
  const isThere = async (later: Frame) => {
    const frame = ask(task, later.source, () => addressOf(task, later.source, later.time));
    return (await frame.catch(() => undefined)) !== undefined; // another camera may be refused
  };
  let isPassed = false;
  for (const later of time === undefined ? [] : listLater(task, time)) isPassed ||= await isThere(later);
  // It may have come just before the later one.
  return isPassed ? ask(task, source, () => addressOf(task, source, time)) : 'notYet';
}

function ask(
  { signal }: Task,
  source: Source,
  getAddress: () => string | undefined,
): Promise<Blob | undefined> {
  const timeout = patienceWith(source, PATIENCE.silence);
  const purpose = source.ranges ? undefined : 'live';
  return request(source.src, { timeout, purpose, signal, getAddress }, readJpeg);
}

type Frame = { readonly source: Source; readonly time: number };

/**
 * Frames that tell whether the one of a time may still come, since those of all cameras come in one order. Recordings are listed in
 * whole seconds, and so their first and their last second may lack some. After the last one, another camera's may be there sooner.
 */
function listLater({ source, listSources }: Task, time: number): Frame[] {
  const own = findLater(source, time);
  if (mayHaveVideoAt(source, time + LISTED_IN)) return own;
  const others = listSources().filter((other) => other !== source && other.key === source.key);
  const [soonest] = others
    .flatMap((other) => findLater(other, time))
    .sort((one, other) => one.time - other.time);
  return soonest ? [...own, soonest] : own;
}

function findLater(source: Source, time: number): Frame[] {
  const next = mayHaveVideoAt(source, time + LISTED_IN) ? time : rangeAfter(source, time)?.start.getTime();
  return next === undefined ? [] : [{ source, time: next + LISTED_IN }];
}

function addressOf({ screen }: Task, source: Source, time: number | undefined): string {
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

import { request } from '../../network/request';
import { mayHaveVideoAt, patienceWith } from '../../timing/sourceTimes';
import { PATIENCE } from '../../tuning';
import type { Task } from '../Engine';
import { readJpeg } from './readJpeg';

/** A frame; none where nothing is recorded, or where it has yet to come. */
export type Answer = Blob | undefined | 'notYet';

/**
 * One frame of a task's candidate.
 *
 * @param takeTime is called with each turn, and gives the time to ask for; nothing for the present frame
 */
export async function fetchJpeg(task: Task, takeTime: () => number | undefined): Promise<Answer> {
  const { source, signal } = task;
  let mayCome = false;
  const getAddress = () => {
    const time = takeTime();
    const isListed = mayHaveVideoAt(source, time ?? task.now());
    mayCome = isListed && task.isRetrieving(); // the last frame may come while the answer is on its way
    return isListed ? addressOf(task, time) : undefined;
  };
  const options = { timeout: patienceWith(source, PATIENCE.silence), signal, getAddress };
  const jpeg = await request(source.src, options, readJpeg);
  return jpeg ?? (mayCome ? 'notYet' : undefined);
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

import { request } from '../../network/request';
import { patienceWith } from '../../timing/sourceTimes';
import { PATIENCE } from '../../tuning';
import type { Task } from '../Engine';
import { readJpeg } from './readJpeg';

/** One frame of a task's candidate: the present one, or that of a time. None when nothing is recorded there. */
export function fetchJpeg(task: Task, time?: number): Promise<Blob | undefined> {
  const options = { timeout: patienceWith(task.source, PATIENCE.silence), signal: task.signal };
  return request(addressOf(task, time), options, readJpeg);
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

import { sumBy } from 'es-toolkit';
import type { CDPSession } from 'playwright';

/** Times are in milliseconds; that of a task is processor time, so whatever else runs on the machine changes little. */
export type Work = {
  tasks: readonly { start: number; end: number; time: number }[];
  /** When each frame was ready. */
  frames: readonly number[];
  /** When each key was pressed. */
  keys: readonly number[];
  /** The processor time of scripts. */
  scripts: number;
};

type TraceEvent = {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  dur: number;
  /** Missing where the end is. */
  tdur?: number;
  args: { name?: string; data?: { type?: string } };
};

type Collected = { value: object[] };
type Traced = 'Tracing.dataCollected';
type DevTools = {
  send: CDPSession['send'];
  on(event: Traced, listener: (collected: Collected) => void): unknown;
  off(event: Traced, listener: (collected: Collected) => void): unknown;
  once(event: 'Tracing.tracingComplete', listener: (outcome: object) => void): unknown;
};

/** What the main thread of a page does while something happens there. */
export async function watchMainThread(devTools: DevTools, happen: () => Promise<void>): Promise<Work> {
  const events: TraceEvent[] = [];
  const collect = ({ value }: Collected) => events.push(...(value as TraceEvent[]));
  const readScripts = async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN);
  };

  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  devTools.on('Tracing.dataCollected', collect);
  const includedCategories = ['devtools.timeline', 'disabled-by-default-devtools.timeline'];
  await devTools.send('Tracing.start', { traceConfig: { includedCategories } });
  const before = await readScripts();
  await happen();
  await devTools.send('Runtime.evaluate', {
    expression: 'new Promise(requestIdleCallback)',
    awaitPromise: true,
  });
  const scripts = (await readScripts()) - before;
  const isComplete = new Promise((resolve) => devTools.once('Tracing.tracingComplete', resolve));
  await devTools.send('Tracing.end');
  await isComplete;
  devTools.off('Tracing.dataCollected', collect);
  await devTools.send('Performance.disable');
  return { ...readTrace(events), scripts };
}

function readTrace(events: readonly TraceEvent[]): Omit<Work, 'scripts'> {
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const main = new Set(events.filter(({ args }) => args.name === 'CrRendererMain').map(threadOf));
  const own = events.filter((event) => main.has(threadOf(event))).toSorted((one, other) => one.ts - other.ts);
  const timesOf = (name: string, type?: string) =>
    own.filter((event) => event.name === name && event.args.data?.type === type).map(({ ts }) => ts / 1000);
  return {
    tasks: own
      .filter(({ name }) => name === 'RunTask')
      .map(({ ts, dur, tdur = 0 }) => ({ start: ts / 1000, end: (ts + dur) / 1000, time: tdur / 1000 })),
    frames: timesOf('Commit'),
    keys: timesOf('EventDispatch', 'keydown'),
  };
}

/** What each frame has taken of the main thread, with all that was done since the one before. */
export const timeFrames = ({ tasks, frames }: Work): number[] =>
  frames.slice(1).map((ready, index) => {
    const since = frames[index] ?? 0;
    return sumBy(
      tasks.filter(({ start }) => start > since && start <= ready),
      ({ time }) => time,
    );
  });

/** Of a hundred frames, so many take no longer. */
export const findSlowFrame = (times: readonly number[], percent = 95): number =>
  times.toSorted((one, other) => one - other)[Math.ceil((percent / 100) * times.length) - 1] ?? Number.NaN;

/** What each key has taken until a frame showed it. */
export const timeKeys = ({ tasks, frames, keys }: Work): number[] =>
  keys.map((pressed) => {
    const shown = frames.find((ready) => ready > pressed) ?? Number.NaN;
    return sumBy(
      tasks.filter(({ start, end }) => end > pressed && start <= shown),
      ({ time }) => time,
    );
  });

export const findLongest = ({ tasks }: Work): number => Math.max(...tasks.map(({ time }) => time));

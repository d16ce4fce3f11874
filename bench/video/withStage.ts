import { fork } from 'node:child_process';
import { once } from 'node:events';
import type { H264Trait } from '../../demo/clips/h264Traits';
import type { Stage } from './VideoPage';

/** Runs a measurement against a demo web service with the sixteen cameras of the test room, in a process of its own. */
export async function withStage<Result>(
  pages: string,
  measure: (stage: Stage) => Promise<Result>,
  h264: readonly H264Trait[] = [],
): Promise<Result> {
  const demo = fork('bench/demoProcess.ts', ['testRoom', ...h264], { execArgv: ['--import', 'tsx'] });
  try {
    const [service] = await once(demo, 'message');
    return await measure({ pages, service });
  } finally {
    demo.kill();
  }
}

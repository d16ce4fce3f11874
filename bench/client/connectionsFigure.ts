import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import type { Page } from 'playwright';
import { type Figure, medianOf } from '../Figure';
import type { KnownSite } from '../KnownSite';

const WEB_SERVICES = 20;
const RECORDERS = 10;
/** In reality each web service has a machine of its own. */
const PROCESSES = 5;
const RUNS = 3;

/** How much longer it takes to bring up many web services at once than one that has a single recorder. */
export async function measureConnections(page: Page): Promise<Figure> {
  const processes: ChildProcess[] = [];
  const startSites = async (services: number, recorders: number): Promise<KnownSite[]> => {
    const execArgv = ['--import', 'tsx'];
    const started = fork('bench/sitesProcess.ts', [`${services}`, `${recorders}`], { execArgv });
    processes.push(started);
    const [sites] = await once(started, 'message');
    return sites;
  };
  const bringUp = (sites: readonly KnownSite[]) => page.evaluate<number>(`bringUp(${JSON.stringify(sites)})`);

  try {
    const one = await startSites(1, 1);
    const groups = Array.from({ length: PROCESSES }, () => startSites(WEB_SERVICES / PROCESSES, RECORDERS));
    const all = (await Promise.all(groups)).flat();
    await bringUp(all); // the first run compiles the code

    const ratios: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      const alone = await bringUp(one);
      ratios.push((await bringUp(all)) / alone);
    }
    return {
      name: `time until ${WEB_SERVICES} web services with ${RECORDERS} recorders each are up, against one with one`,
      value: medianOf(ratios),
      limit: 1.5,
      unit: '×',
    };
  } finally {
    for (const started of processes) started.kill();
  }
}

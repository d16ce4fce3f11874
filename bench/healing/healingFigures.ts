import { chromium } from 'playwright';
import { findChromium } from '../../scripts/chromium.mjs';
import { begin } from '../begin';
import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { type ClientName, clients } from './clients';
import { createPathCases } from './pathCases';
import { judge, runCases } from './runCases';
import { type SoundRun, watchSoundRun } from './soundRun';
import { createSpecialCases } from './specialCases';
import { tryCase } from './tryCase';
import { Visit } from './Visit';

/** Milliseconds. A minute is promised; a busy machine gets a little more. */
const TIMES = { fault: 20_000, healing: 65_000 };

/** What each client sends in a minute at rest, 65 and 160, and some more that fall on the edge. Some go to those that hang. */
const REQUEST_LIMITS: Record<ClientName, number> = { mobile: 70, browser: 180 };

/** Lets whatever a client asks for fail for a while, and counts what isn't whole again within a minute. */
export async function measureHealing(tell: Tell): Promise<void> {
  const application = await serveApplication();
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const names = Object.keys(clients) as ClientName[];
    const watch = (name: ClientName) => Visit.use(browser, application, name, watchSoundRunOnceBegun);
    const [mobile, desktop] = await Promise.all([watch('mobile'), watch('browser')]);
    const soundRuns: Record<ClientName, SoundRun> = { mobile, browser: desktop };
    await tell(
      names.map((name) => ({
        name: `requests in a minute at rest: ${name}`,
        value: soundRuns[name].requestsPerMinute,
        limit: REQUEST_LIMITS[name],
        unit: '',
      })),
    );
    const cases = names.flatMap((name) => [
      ...createSpecialCases(name),
      ...createPathCases(name, soundRuns[name]),
    ]);
    const outcomes = await runCases(cases, (tried) =>
      Visit.use(browser, application, tried.client, (visit) =>
        tryCase(visit, tried, soundRuns[tried.client].descriptions, TIMES),
      ),
    );
    const counted = (count: number) => `faults, of ${count}, that leave a trace for more than a minute`;
    for (const name of names) await tell(judge(name, outcomes, counted));
  } finally {
    await browser.close();
    await application.close();
  }
}

function watchSoundRunOnceBegun(visit: Visit): Promise<SoundRun> {
  begin();
  return watchSoundRun(visit);
}

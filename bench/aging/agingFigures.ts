import { chromium } from 'playwright';
import { findChromium } from '../../scripts/chromium.mjs';
import { begin } from '../begin';
import type { Figure } from '../Figure';
import { type ClientName, clients } from '../healing/clients';
import { countAtRest } from '../healing/countAtRest';
import { judge, runCases } from '../healing/runCases';
import { Visit } from '../healing/Visit';
import type { Tell } from '../runSections';
import { serveApplication } from '../start/serveApplication';
import { createAgingCases } from './changes';
import { tryChange } from './tryChange';

/** How many recorders a site has besides the two of the cases, where requests at rest are counted. */
const OTHERS = [0, 7];

/** A tenth more than 52 and 59, 164 and 459, which the clients sent in a minute when they asked for no list again. */
const REQUEST_LIMITS: Record<ClientName, readonly number[]> = { mobile: [57, 65], browser: [180, 505] };

/** Changes the site while a page is open, and counts after which changes that doesn't come to read like a fresh one. */
export async function measureAging(tell: Tell): Promise<void> {
  const application = await serveApplication();
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const names = Object.keys(clients) as ClientName[];
    const count = async (client: ClientName, others: number): Promise<Figure> => {
      const countOnceBegun = async (visit: Visit) => {
        begin();
        await visit.rest(true);
        return countAtRest(visit.demo);
      };
      const recorders = Array<'warehouse'>(others).fill('warehouse');
      const value = await Visit.use(browser, application, client, countOnceBegun, recorders);
      const name = `requests in a minute at rest, with ${2 + others} recorders: ${client}`;
      return { name, value, limit: REQUEST_LIMITS[client][OTHERS.indexOf(others)] ?? 0, unit: '' };
    };
    // Whoever has chosen cases wants to know about these alone.
    if (!process.env.CASES)
      await tell(Promise.all(names.flatMap((name) => OTHERS.map((others) => count(name, others)))));

    const outcomes = await runCases(names.flatMap(createAgingCases), (tried) =>
      Visit.use(browser, application, tried.client, (visit) => tryChange(browser, visit, tried)),
    );
    const counted = (changes: number) =>
      `changes, of ${changes}, that leave a page out of date after two minutes`;
    for (const name of names) await tell(judge(name, outcomes, counted));
  } finally {
    await browser.close();
    await application.close();
  }
}

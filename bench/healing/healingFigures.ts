import { range, sortBy } from 'es-toolkit';
import { type Browser, chromium } from 'playwright';
import { findChromium } from '../../scripts/chromium.mjs';
import { begin } from '../begin';
import { type Figure, medianOf } from '../Figure';
import type { Tell } from '../runSections';
import { type Application, serveApplication } from '../start/serveApplication';
import { type Case, titleOf } from './Case';
import { type ClientName, clients } from './clients';
import { createPathCases } from './pathCases';
import { type SoundRun, watchSoundRun } from './soundRun';
import { createSpecialCases } from './specialCases';
import { type Outcome, tryCase } from './tryCase';
import { Visit } from './Visit';

/** Milliseconds. A minute is promised; a busy machine gets a little more. */
const TIMES = { fault: 20_000, healing: 65_000 };

/** How many clients run side by side. */
const CLIENTS = Number(process.env.CLIENTS ?? 6);

/** `CASES="mobile login, browser recorder"` tries those whose titles have all words of one of these groups. */
const CASES = (process.env.CASES ?? '').split(',').map((words) => words.split(' '));
const isChosen = (tried: Case) =>
  CASES.some((words) => words.every((word) => titleOf(tried).toLowerCase().includes(word.toLowerCase())));

/** What each client has always sent in a minute at rest, 52 and 163, and one more round of polls that falls on the edge. */
const REQUEST_LIMITS: Record<ClientName, number> = { mobile: 57, browser: 172 };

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
    const cases = names
      .map((name) => [...createSpecialCases(name), ...createPathCases(name, soundRuns[name])])
      .flatMap((own) => own.filter(isChosen).map((tried, turn) => ({ tried, turn })));
    const inTurns = sortBy(cases, ['turn']).map(({ tried }) => tried);
    const outcomes = await tryAll(browser, application, inTurns, soundRuns);
    for (const name of names) await tell(judge(name, outcomes));
  } finally {
    await browser.close();
    await application.close();
  }
}

function watchSoundRunOnceBegun(visit: Visit): Promise<SoundRun> {
  begin();
  return watchSoundRun(visit);
}

async function tryAll(
  browser: Browser,
  application: Application,
  cases: readonly Case[],
  soundRuns: Record<ClientName, SoundRun>,
): Promise<Outcome[]> {
  console.log(`${cases.length} cases`);
  const left = cases.values();
  const outcomes: Outcome[] = [];
  const work = async () => {
    for (const tried of left) {
      const { client } = tried;
      const { descriptions } = soundRuns[client];
      const outcome = await Visit.use(browser, application, client, (visit) =>
        tryCase(visit, tried, descriptions, TIMES),
      ).catch((error): Outcome => ({ tried, healedAfter: Number.NaN, wrong: { '': [`${error}`] } }));
      outcomes.push(outcome);
      report(outcome);
    }
  };
  await Promise.all(range(CLIENTS).map(work));
  return outcomes;
}

const isHealed = ({ wrong }: Outcome) => Object.keys(wrong).length === 0;

/** A few lines tell what is wrong with a page; whoever wants the others opens it. */
const MOST_LINES = 4;

function report(outcome: Outcome): void {
  const { tried, healedAfter, wrong } = outcome;
  const title = titleOf(tried);
  if (isHealed(outcome)) {
    console.log(`✓ ${title}: ${(healedAfter / 1000).toFixed(1)} s`);
    return;
  }
  const pages = Object.entries(wrong).map(([page, lines]) => {
    const more = lines.length > MOST_LINES ? [`and ${lines.length - MOST_LINES} more`] : [];
    return `    ${page}: ${[...lines.slice(0, MOST_LINES), ...more].join(' | ')}`;
  });
  console.log([`✗ ${title}`, ...pages].join('\n'));
}

function judge(client: ClientName, outcomes: readonly Outcome[]): Figure[] {
  const own = outcomes.filter(({ tried }) => tried.client === client);
  const times = own.filter(isHealed).map(({ healedAfter }) => healedAfter / 1000);
  return [
    {
      name: `faults, of ${own.length}, that leave a trace for more than a minute: ${client}`,
      value: own.length - times.length,
      limit: 0,
      unit: '',
      ...(times.length > 0 && {
        beside: `the others ${medianOf(times).toFixed(1)} s in the middle, ${Math.max(...times).toFixed(1)} s at most`,
      }),
    },
  ];
}

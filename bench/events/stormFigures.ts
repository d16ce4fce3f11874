import { setTimeout as sleep } from 'node:timers/promises';
import { range } from 'es-toolkit';
import type { CDPSession } from 'playwright';
import { EventMonitorLinkTargetTypes } from '../../www/scripts/api-v2/head/eventTypes';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { type Figure, mostWithinASecond } from '../Figure';
import { SPEED } from '../lists/Visit';
import { findLongest, findSlowFrame, timeFrames, type Work, watchMainThread } from '../lists/watchMainThread';
import { viewOf } from '../live/testRooms';
import { createChance } from './createChance';
import type { NewLink } from './createProfile';
import { type EventVisit, visitEvents } from './visitEvents';

const EVENTS = 10_000;
const EVENTS_PER_SECOND = EVENTS / 60;

/** After so many, the list is full. */
const EARLY = 2000;

/** What is traced at once: a longer trace would fill the memory. */
const PART = 2000;

const LINKS = 50;

/** Milliseconds within which the streams of one change begin. */
const CHANGE_TIME = 250;

/** Milliseconds in which two checks come, and what they bring has been dealt with. */
const RESTING_TIME = 4000;

const { View, Video, DigitalPreset, Tour, Audio, Sound, Log } = EventMonitorLinkTargetTypes;

const TARGETS: readonly NewLink[] = [
  { target: Video, value: 3 },
  { target: View, value: 'Four' },
  { target: Video },
  { target: Tour, value: 'At Leisure' },
  { target: Audio, value: 1 },
  { target: DigitalPreset, value: 16 },
  { target: Sound, value: 'Chime.wav' },
  { target: Log },
  { target: View, value: 'Gone' },
];

const links = range(LINKS).map(
  (index): NewLink => ({
    ...TARGETS[index % TARGETS.length],
    priority: 1 + (index % 10),
    timeout: index % 2 ? 1 + (index % 20) : 0,
    message: `Link ${index}`,
  }),
);

/** Ten thousand events in a minute, and then as many in one reply: on the live page, and while their list scrolls. */
export async function measureStorms(application: string): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const page of ['live', 'events'] as const) {
    // A camera's text is stored when it is first seen, which is not the storm's doing.
    const storm = { links, view: viewOf(16), probes: ['events/writes'] };
    figures.push(...(await visitEvents(application, storm, (visit) => measureStorm(visit, page))));
  }
  return figures;
}

async function measureStorm(events: EventVisit, shown: 'live' | 'events'): Promise<Figure[]> {
  const { visit, trigger } = events;
  const { page, devTools, installation } = visit;
  let count = 0;
  const chance = createChance('storm');
  const raise = () => trigger(Math.floor(chance() * LINKS), ++count);
  const rain = async (upTo: number) => {
    const [begin, first] = [Date.now(), count];
    while (count < upTo) {
      const due = Math.min(upTo, first + ((Date.now() - begin) * EVENTS_PER_SECOND) / 1000);
      while (count < due) raise();
      await sleep(50);
    }
  };

  raise();
  if (shown === 'events') await page.getByRole('button', { name: /^Events/ }).click();
  const readMemory = async () => {
    await sleep(RESTING_TIME);
    // What an event shows may need more than what the next one does, so only the user's own view can be compared.
    const restore = page.getByRole('button', { name: 'Restore' });
    if (shown === 'live' && (await restore.isEnabled())) await restore.click();
    return readHeap(devTools);
  };
  await rain(EARLY);
  const earlyMemory = await readMemory();

  await page.evaluate('writes.length = 0');
  installation.demo.forgetRequests();
  const parts: Work[] = [];
  while (count < EVENTS) {
    const upTo = Math.min(EVENTS, count + PART);
    parts.push(
      await watchMainThread(devTools, async () => {
        const isRaining = rain(upTo);
        if (shown === 'events') while (count < upTo) await scrollToAndFro(events);
        await isRaining;
      }),
    );
  }
  const changes = listChanges(installation.demo.requests(urls.video).map(({ time }) => time));
  const writes = await page.evaluate<string[]>('writes');
  const memory = await readMemory();

  const burst = await watchMainThread(devTools, async () => {
    for (let event = 0; event < EVENTS; event++) raise();
    await sleep(RESTING_TIME);
  });

  const where = shown === 'live' ? 'on the live page' : 'while their list scrolls';
  return [
    {
      name: `main-thread time of 95 of 100 frames in a storm of events ${where}`,
      value: findSlowFrame(parts.flatMap(timeFrames)),
      limit: 16.7,
      unit: 'ms',
    },
    {
      name: `longest task of a storm ${where}, and of ${EVENTS} events in one reply`,
      value: Math.max(...[...parts, burst].map(findLongest)),
      limit: 50,
      unit: 'ms',
      beside: [...parts, burst].map((work) => findLongest(work).toFixed()).join(', '),
    },
    {
      name: `memory after a storm ${where} against that after ${EARLY} events`,
      value: (100 * memory) / earlyMemory,
      limit: 110,
      unit: '%',
      beside: `${(earlyMemory / 2 ** 20).toFixed(1)} and ${(memory / 2 ** 20).toFixed(1)} MiB`,
    },
    {
      name: `most changes of the live page within a second of a storm ${where}`,
      value: mostWithinASecond(changes),
      limit: 2,
      unit: '',
      beside: `${changes.length} in all`,
    },
    {
      name: `what a storm ${where} writes to local storage`,
      value: writes.length,
      limit: 0,
      unit: '',
      beside: [...new Set(writes)].join(', '),
    },
  ];
}

async function scrollToAndFro({ visit }: EventVisit): Promise<void> {
  await visit.scroll(3, SPEED);
  await visit.scroll(-3, SPEED);
}

/** What the page's scripts hold once everything is at rest, in bytes. */
async function readHeap(devTools: CDPSession): Promise<number> {
  await sleep(RESTING_TIME);
  await devTools.send('HeapProfiler.collectGarbage');
  return (await devTools.send('Runtime.getHeapUsage')).usedSize;
}

/** When the live page has changed, by the times at which its streams were opened. */
const listChanges = (opened: readonly number[]): number[] =>
  opened.filter((time, index) => time - (opened[index - 1] ?? 0) > CHANGE_TIME);

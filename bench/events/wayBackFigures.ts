/*
 * Checks that a user's own live view survives a profile of events and whatever happens meanwhile.
 * Several users at once start with random views, run the profile, go through a few overlaps, end
 * it and compare what is played and stored with what it was before. Afterwards one more user goes
 * through the same table of overlaps in rounds, to see whether streams, fisheye views, timers or
 * listeners pile up. Each overlap needs a running profile and must leave the page where that can
 * be ended, and the own view has to be described before the profile starts.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { isEqual, range, sum } from 'es-toolkit';
import type { Page } from 'playwright';
import { waitFor } from '../../test/node/engines/waitFor';
import { EventMonitorLinkTargetTypes } from '../../www/scripts/api-v2/head/eventTypes';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { countHeld } from '../countHeld';
import type { Figure } from '../Figure';
import { Visit } from '../lists/Visit';
import { readProbe } from '../start/Installation';
import { type StoredView, serverKeyOf, storeSite } from '../storeSite';
import { type Chance, createChance } from './createChance';
import { createProfile, type NewLink, PROFILE } from './createProfile';
import { TEST_ROOM } from './visitEvents';

/**
 * Shared out evenly, which makes 300 / 10 = 30 runs for each user. It has to stay a multiple of
 * USERS: a fraction would give every user one run more than the figure tells.
 */
const RUNS = 300;

/** So many users at once, so that it takes minutes and not an hour. */
const USERS = 10;

/** How often one user goes through all overlaps before and after what is left is counted. */
const ROUNDS = 3;

const OTHER_PROFILE = 'Another';

/** The camera with a fisheye view. */
const ENLARGED = 16;

/** A part of the picture that the user has drawn near. */
const ZOOM = { type: 'normal', left: 1000, top: 2000, width: 5000, height: 5000 };

/** Milliseconds in which whatever was begun or ended has settled. */
const RESTING_TIME = 2500;

const { View, Video, DigitalPreset, Tour, Audio } = EventMonitorLinkTargetTypes;

/**
 * The place in this list is the number that `trigger` takes, so the guids of the created profile
 * have to come in the same order.
 */
const links: readonly NewLink[] = [
  { target: Video, timeout: 1 },
  { target: Video, value: 3, priority: 2 },
  { target: View, value: 'Six', timeout: 2, priority: 3 },
  { target: Tour, value: 'At Leisure', priority: 4 },
  { target: Audio, value: 1, timeout: 1 },
  { target: DigitalPreset, value: ENLARGED, priority: 1, timeout: 2 },
];

/** Whether the user's own live view comes back after events, whatever overlaps, and what events leave behind. */
export async function measureWayBack(application: string): Promise<Figure[]> {
  // Each user has a visit and thus a page of its own, so that reloads and ended profiles of one
  // don't touch another.
  const lost = await Promise.all(
    range(USERS).map((user) =>
      visitOwnView(application, (site) => countLost(site, createChance('way back', user), RUNS / USERS)),
    ),
  );
  return [
    {
      name: `of ${RUNS} own views, those that are another one after events and whatever overlaps`,
      value: sum(lost.map(({ length }) => length)),
      limit: 0,
      unit: '',
      beside: lost.flat().slice(0, 3).join('; '),
    },
    await visitOwnView(application, measureLeftovers),
  ];
}

type Site = { visit: Visit; trigger(link: number): void };

/** The application of a user whose live page shows what `ownView` of the session tells at each start. */
const visitOwnView = <Result>(
  application: string,
  measure: (site: Site) => Promise<Result>,
): Promise<Result> =>
  Visit.use(['testRoom'], async (visit) => {
    const { demo } = visit.installation;
    const guids = await createProfile(demo, TEST_ROOM, links);
    // It is only there to take over from the first profile: `trigger` knows the guids of the other
    // links alone, so none of its own are ever triggered.
    await createProfile(demo, TEST_ROOM, [{ target: View, value: 'Four' }], OTHER_PROFILE);
    await visit.page.addInitScript(await readProbe('pendingTimers'));
    await visit.page.addInitScript(await readProbe('events/ownView'));
    await visit.page.addInitScript(storeSite(demo.url));
    await visit.start(application);
    let events = 0;
    // Cameras 1 to 15 take turns, and the one with the fisheye view never raises an event. The
    // camera is worked out before the count goes up: the first event is number 1 of camera 1, the
    // sixteenth is number 16 of camera 1 again.
    const trigger = (link: number) =>
      demo.triggerLink(TEST_ROOM, guids[link] ?? '', 1 + (events % 15), `${++events}`);
    return measure({ visit, trigger });
  });

/** What has overlapped in each run after which the live page differs from before. */
async function countLost(site: Site, chance: Chance, runs: number): Promise<string[]> {
  const lost: string[] = [];
  for (let run = 0; run < runs; run++) {
    await startWith(site, chance);
    const before = await describeLive(site);
    await runProfile(site, PROFILE);
    // Two to five overlaps, and the same one may come more than once.
    const names = range(2 + Math.floor(chance() * 4)).map(() => pick(Object.keys(overlaps), chance));
    for (const name of names) await overlaps[name]?.(site, chance);
    await endProfile(site);
    const isBack = async () => isEqual(await describeLive(site), before);
    // The view may take a while to come back, so it is looked at again and again for up to five
    // seconds. Running out of time rejects, which is turned into `false` here and makes the run a
    // lost one instead of ending the measurement.
    if (await waitFor('the own view', isBack, 2 * RESTING_TIME).catch(() => false)) continue;
    const after = await describeLive(site);
    const different = Object.entries(after).filter(([part, state]) => !isEqual(state, before[part]));
    lost.push(`${names.join(', ')}: other ${different.map(([part]) => part).join(' and ')}`);
  }
  return lost;
}

const overlaps: Record<string, (site: Site, chance: Chance) => Promise<unknown>> = {
  async event({ trigger }, chance) {
    trigger(Math.floor(chance() * links.length));
    // A random wait of up to 1.5 seconds lets the next overlap fall into different stages of what
    // the event shows.
    await sleep(1500 * chance());
  },
  async 'several events'({ trigger }) {
    for (const link of links.keys()) trigger(link);
    await sleep(1200);
  },
  'another profile': (site) => runProfile(site, OTHER_PROFILE),
  async 'paused profile'({ visit: { page }, trigger }, chance) {
    // The button changes its name with the state, so one pattern finds it both times. The second
    // tap undoes the first, and the event falls in between.
    await tap(page, /^(Pause|Play)$/);
    trigger(Math.floor(chance() * links.length));
    await sleep(1200);
    await tap(page, /^(Pause|Play)$/);
  },
  async 'paused phone'({ visit: { page } }, chance) {
    await page.evaluate("document.dispatchEvent(new Event('pause'))");
    await sleep(1000 * chance());
    await page.evaluate("document.dispatchEvent(new Event('resume'))");
  },
  // Waits for nothing, so the next step meets an application whose session has just ended.
  async 'log-out'({ visit: { installation } }) {
    installation.demo.endSessions();
  },
  async restart({ visit: { page } }) {
    await page.reload();
    // The button shows that the profile runs again by itself after the reload, which the next
    // overlap and `endProfile` rely on.
    await page.getByRole('button', { name: 'End event monitoring' }).waitFor();
  },
};

/** Restarts the application with another live view, or a tour. */
async function startWith({ visit: { page, installation } }: Site, chance: Chance): Promise<void> {
  const hasTour = chance() < 0.2;
  const view = chooseView(chance);
  const documents = {
    panels: { current: view },
    tours: hasTour ? { current: { id: 'At Leisure' } } : {},
    eventMonitoring: {},
  };
  // Stringified twice: the inner call makes the text to be stored, the outer one turns that into a
  // literal within the script.
  await page.evaluate(`sessionStorage.ownView = ${JSON.stringify(JSON.stringify(documents))}`);
  await page.reload();
  const { demo } = installation;
  // The tour is expected to open four streams, and a view one for each of its items. The sound of
  // the view is expected only without a tour.
  const streams = hasTour ? 4 : view.items.length;
  await waitFor('the own view', () => demo.openStreams() === streams);
  await page.getByRole('heading', { name: 'Live' }).click(); // no browser plays sound before
  await waitFor('its sound', () => demo.openSounds() === (view.audio && !hasTour ? 1 : 0));
}

function chooseView(chance: Chance): StoredView {
  const side = 1 + Math.floor(chance() * 3);
  // The first slot is always taken, so a view is never empty and there is a stream to wait for.
  const slots = range(side * side).filter((slot) => slot === 0 || chance() < 0.5);
  const first = Math.floor(chance() * ENLARGED);
  const items = slots.map((index) => {
    // Cameras follow each other and start over after 16: if `first` is 14, slots 0, 1 and 2 get
    // cameras 15, 16 and 1. With at most nine slots, none comes twice.
    const item = 1 + ((first + index) % ENLARGED);
    const isEnlarged = item === ENLARGED && chance() < 0.5;
    return {
      index,
      serverKey: serverKeyOf(TEST_ROOM),
      item,
      type: ViewSlotItemTypes.camera,
      ...(isEnlarged && { digitalPtz: { type: 'panorama' } }),
      ...(!isEnlarged && chance() < 0.3 && { digitalPtz: ZOOM }),
    };
  });
  const audio = { input: { serverKey: serverKeyOf(TEST_ROOM), item: 1 } };
  return { name: `${side}x${side}`, size: side * side, items, ...(chance() < 0.3 && { audio }) };
}

/** What the live page plays, and what is stored of it. Fisheye views get another number each time. */
async function describeLive({
  visit: { page, installation },
}: Site): Promise<Readonly<Record<string, unknown>>> {
  const { demo } = installation;
  // Numbers above 16 all become the same words, as a fisheye view that is opened again would
  // otherwise look like a different one. Sorting below makes the order irrelevant.
  const streams = Object.entries(demo.openStreamsByCamera(TEST_ROOM)).map(
    ([camera, count]) => `${count} of ${Number(camera) > ENLARGED ? 'a fisheye view' : camera}`,
  );
  const stored = await page.evaluate<Record<'view' | 'tour', string>>(
    '({ view: localStorage.panels, tour: localStorage.tours })',
  );
  return { streams: streams.toSorted(), sound: demo.openSounds(), ...stored };
}

const tap = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).first().click();

async function runProfile({ visit: { page } }: Site, name: string): Promise<void> {
  await tap(page, 'Menu');
  await tap(page, 'Events');
  await tap(page, name);
  await page.getByRole('button', { name: 'End event monitoring' }).waitFor();
}

const endProfile = ({ visit: { page } }: Site) => tap(page, 'End event monitoring');

async function measureLeftovers(site: Site): Promise<Figure> {
  const chance = createChance('leftovers');
  await startWith(site, chance);
  const goRound = async () => {
    // All overlaps in the order of the table, each with a profile started and ended around it, so
    // that every round does the same kinds of things.
    for (const [name, overlap] of Object.entries(overlaps)) {
      if (name === 'restart') continue; // it would hide what is left
      await runProfile(site, PROFILE);
      await overlap(site, chance);
      await endProfile(site);
    }
    await sleep(2 * RESTING_TIME);
  };
  await goRound(); // makes what is made once and kept
  const before = await countOpen(site);
  for (let round = 0; round < ROUNDS; round++) await goRound();
  const after = await countOpen(site);
  // What each kind has grown by since the first round. The largest counts and not the sum, so that
  // two timers more aren't hidden by three listeners fewer.
  const growth = Object.entries(after).map(([name, count]) => ({
    name,
    count: count - (before[name] ?? 0),
  }));
  return {
    name: 'streams, fisheye views, timers and listeners left by events and whatever overlaps',
    value: Math.max(...growth.map(({ count }) => count)),
    limit: 0,
    unit: '',
    beside: growth.map(({ name, count }) => `${name} ${count}`).join(', '),
  };
}

async function countOpen({ visit: { page, installation } }: Site): Promise<Readonly<Record<string, number>>> {
  const { demo } = installation;
  const { timers, listeners } = await countHeld(page);
  return { streams: demo.openStreams(), views: demo.openViews(TEST_ROOM).length, timers, listeners };
}

/**
 * The list mustn't be empty, as the cast would hide an `undefined`. With seven items, a chance of
 * 0.5 gives index 3.
 */
const pick = <Item>(items: readonly Item[], chance: Chance): Item =>
  items[Math.floor(chance() * items.length)] as Item;

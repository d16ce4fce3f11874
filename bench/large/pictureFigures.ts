/*
 * Compares a site of one recorder with a site of RECORDERS, first by the time to a live picture,
 * then by the cost of playing sixteen cameras. Both measurements start the small and the large
 * site beforehand, so that the two can be measured against each other under like conditions. Each
 * covers the phone client, opened at the application's address, and the browser client, which
 * depends on the application's folder. Whatever was started is stopped in a finally block once the
 * figures are there or a run has failed.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { range } from 'es-toolkit';
import { DemoService } from '../../demo/DemoService';
import { waitFor } from '../../test/node/engines/waitFor';
import { writeCameraAddress } from '../../www/scripts/advanced/address/writeAddress';
import { ViewSlotItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { pages } from '../../www/scripts/api-v2/head/pages';
import { Returning } from '../advanced/startFigures';
import { Chromium } from '../Chromium';
import { type Figure, medianOf } from '../Figure';
import { createCampuses } from '../lists/Visit';
import { compareCosts, readCost } from '../live/compareCosts';
import { playAlone } from '../live/playAlone';
import { startSite, timeFirstPicture } from '../start/crowdFigures';
import { serverKeyOf, storeSite } from '../storeSite';
import type { Tab } from '../Tab';
import { CAMPUS, RECORDERS, storeProfile } from './site';

/**
 * An odd number, so the middle of the sorted runs is a time that was really measured.
 */
const RUNS = 7;

/**
 * Sets both the number of cameras and the size of the view, so it has to agree with the 4x4 layout
 * below. The cameras run from 210 to 360 in steps of ten.
 */
const PANELS = 16;

/** Those of the second building, all of which have live video. */
const CAMERAS = range(PANELS).map((index) => 210 + 10 * index);

/** Milliseconds in which sixty recorders come up, also while the machine does much else. */
const START_PATIENCE = 120_000;

/** Milliseconds after which nothing is left of a start. */
const SETTLING_TIME = 10_000;

/**
 * The phone measurements read the url, those of the browser client the folder.
 */
type Client = { url: string; folder: string };

/** By how much sixty recorders delay the first live picture. */
export async function measureFirstPictures({ url, folder }: Client): Promise<Figure[]> {
  const browser = await Chromium.start();
  const demos = {
    small: await startSite(createCampuses(1)),
    large: await startSite(createCampuses(RECORDERS)),
  };
  try {
    await timeFirstPicture(browser, url, demos.small); // fills the cache
    const phone = await compare('phone', (size) => timeFirstPicture(browser, url, demos[size]));
    const users = {
      small: await Returning.start(folder, createCampuses(1)),
      large: await Returning.start(folder, createCampuses(RECORDERS)),
    };
    // One camera is enough for a first picture: 210. The fallback to 0 below merely satisfies the
    // type, since the list has sixteen entries.
    const [first] = CAMERAS;
    const goal = {
      address: `#${writeCameraAddress(`${CAMPUS}`, [first ?? 0])}`,
      selector: '.VideoPanel.hasVideo',
      count: 1,
    };
    // The two users exist from here on, so they get a finally of their own, which runs before the
    // browser and the demos are stopped.
    try {
      return [phone, await compare('desktop', (size) => users[size].time(goal))];
    } finally {
      for (const { site } of Object.values(users)) await site.stop();
    }
  } finally {
    await browser.close();
    for (const demo of Object.values(demos)) await demo.stop();
  }
}

/** In turn, since the machine may do more or less meanwhile. */
async function compare(where: string, time: (size: 'small' | 'large') => Promise<number>): Promise<Figure> {
  // Each large run is divided by the small run just before it, and the median is taken of these
  // ratios. With the pairs 100 and 110, 100 and 130, 200 and 220 ms, the ratios are 1.1, 1.3 and
  // 1.1, which gives 1.1, while the medians 130 and 100 would give 1.3. The value may therefore
  // differ from the quotient of the two times shown beside it.
  const runs: { small: number; large: number }[] = [];
  for (let run = 0; run < RUNS; run++) runs.push({ small: await time('small'), large: await time('large') });
  const [small, large] = [medianOf(runs.map((run) => run.small)), medianOf(runs.map((run) => run.large))];
  return {
    name: `time to the first picture on a ${where}, against a site of one recorder`,
    value: medianOf(runs.map((run) => run.large / run.small)),
    limit: 1.2,
    unit: '×',
    beside: `${large.toFixed()} and ${small.toFixed()} ms`,
  };
}

const VIEW = {
  name: '4x4',
  size: PANELS,
  items: CAMERAS.map((item, index) => ({
    index,
    serverKey: serverKeyOf(CAMPUS),
    item,
    type: ViewSlotItemTypes.camera,
  })),
};

/** Whether sixteen cameras play as well as with a single recorder. */
export async function measurePlaying({ url, folder }: Client): Promise<Figure[]> {
  const start = async (count: number) => {
    const demo = await DemoService.start({ recorders: createCampuses(count) });
    // The browser client is opened at the demo's own address further down, so the demo has to
    // serve the web files itself.
    demo.setWebRoot(folder);
    demo.setNaturalEvents(false);
    return demo;
  };
  const demos = { rival: await start(1), own: await start(RECORDERS) };
  // Opens nothing yet: it returns one function for each client, and compareCosts receives them in
  // pairs of small and large.
  const play = (size: keyof typeof demos) => ({
    phone: () =>
      playAlone(url, `${storeSite(demos[size].url, VIEW)}\n${storeProfile}`, async (tab) => {
        // The cost is read after the start has died down, or the work of coming up would count as
        // playing.
        await sleep(SETTLING_TIME);
        return readCost(tab);
      }),
    desktop: () =>
      playAlone(
        `${demos[size].url}${pages.advanced}#${writeCameraAddress(`${CAMPUS}`, CAMERAS)}`,
        '',
        async (tab) => {
          // Systems still loading would add to the cost, and the large site has far more of them.
          await connectAll(tab);
          return readCost(tab);
        },
      ),
  });
  const [rival, own] = [play('rival'), play('own')];
  try {
    const name = (client: string) =>
      `sixteen cameras in the ${client} client, against a site of one recorder`;
    return [
      ...(await compareCosts(name('mobile'), { rival: rival.phone, own: own.phone })),
      ...(await compareCosts(name('browser'), { rival: rival.desktop, own: own.desktop })),
    ];
  } finally {
    for (const demo of Object.values(demos)) await demo.stop();
  }
}

/**
 * Source text that is evaluated in the tab. Each use maps the current list again, so the state of
 * loading is fresh at every look.
 */
const SYSTEMS = 'KZ.controller.state.serversInfo.map(({ instance }) => instance)';

async function connectAll(tab: Tab): Promise<void> {
  // Systems that are loaded already are left alone, so calling this does not load them twice.
  await tab.evaluate(`for (const { loaded, server } of ${SYSTEMS})
    if (!loaded) KZ.publish('loadServer', server.id)`);
  const isUp = () => tab.evaluate(`${SYSTEMS}.every(({ loaded }) => loaded)`);
  await waitFor('all systems', isUp, START_PATIENCE);
  await sleep(SETTLING_TIME);
}

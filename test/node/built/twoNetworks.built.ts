/**
 * A phone goes from home into another network and comes back. There, its site's private address is silent, or leads to
 * somebody else's web service.
 */
import type { Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import type { DemoOptions } from '../../../demo/steering';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { seeMoving, startNumberedDemo } from '../witness';
import { addDemo, type Newcomer } from './addDemo';
import { build } from './build';
import type { Device } from './Device';
import { findLeaks } from './findLeaks';
import { OPERATOR, openPage } from './user';

const CAMERA = 'Front door';

/** Milliseconds. Who looks at a camera waits some seconds at most; the rest is for a busy machine. */
const PATIENCE = { timeout: 30_000 };

/** Milliseconds after which the application asks elsewhere at the latest, where the address of home is silent. */
const HESITATION = 3000;

type Travel = (device: Device, enter: () => Promise<void>) => Promise<void>;

/** How a phone comes into another network. */
const WAYS = {
  async 'through a dead spot'(device, enter) {
    await device.setOnline(false);
    await device.runOutOfRequests();
    await enter();
    await device.setOnline(true);
  },
  async asleep(device, enter) {
    await device.sleep(); // it says goodbye at home
    await enter();
    await device.announce('resume');
  },
} satisfies Record<string, Travel>;

/** Goes into another network while no video plays: what is tried again in that very moment would be a matter of luck. */
async function travel(device: Device, way: keyof typeof WAYS, enter: () => Promise<void>): Promise<void> {
  await openPage(device.page, 'Configuration');
  await WAYS[way](device, enter);
  await openPage(device.page, 'Live');
}

/** A phone at home, which knows its site by a private address and by one that leads there from everywhere. */
async function startAtHome(options: DemoOptions, newcomer?: Newcomer) {
  const site = { longSessionIds: true, ...options };
  const { demo, device, page } = await addDemo(build, site, { login: OPERATOR, ...newcomer });
  const home = demo.url;
  const outside = await demo.openAddress();
  demo.setAddresses({ internal: [home], external: outside });

  /** Waits for live video that has come by this address since the last time. */
  const watchBy = async (address: string) => {
    const isAsked = () => demo.requests(urls.video).some(({ origin }) => address.startsWith(origin));
    await expect.poll(isAsked, PATIENCE).toBe(true);
    await seeMoving(page, CAMERA);
    demo.forgetRequests();
  };
  demo.forgetRequests();
  await WAYS.asleep(device, async () => undefined);
  await expect.poll(() => demo.requests(urls.addresses), PATIENCE).not.toEqual([]); // the phone knows them by now
  await openPage(page, 'Live');
  await watchBy(home);
  return { demo, device, page, home, outside, watchBy };
}

/** Gives the time at which an address is asked next, in milliseconds since 1970. */
const seeAsked = async (page: Page, address: string): Promise<number> => {
  await page.waitForRequest((request) => request.url().startsWith(address), PATIENCE);
  return Date.now();
};

test('an iPhone, which no event tells of another network, finds the way to its site from outside, and back home', async () => {
  const { demo, device, page, home, outside, watchBy } = await startAtHome(
    { recorders: ['northGate'] },
    { platform: 'iOS' },
  );
  demo.setRoad({ isSilent: true }, home);
  const asked = Promise.all([home, outside].map((address) => seeAsked(page, address)));
  await device.load();
  await device.changeNetwork('4g');
  await watchBy(outside);
  const [atHome = 0, elsewhere = 0] = await asked;
  expect(elsewhere - atHome).toBeLessThan(HESITATION);

  demo.setRoad({}, home);
  await device.changeNetwork('wifi');
  await watchBy(home);
  demo.setRoad({ isSilent: true }, home);
  await device.changeNetwork('4g');
  await watchBy(outside);
  expect(device.crashes).toEqual([]);
});

/** All that a web service may be asked before it has proved to be the right one. */
const QUESTIONS: readonly string[] = [urls.version, urls.getServerList, urls.addresses, urls.service];

/**
 * Another site, which has the address of home in the other network. It names the external address of the first one as its own, unless
 * nothing else tells a web service: where recorders are listed only after a log-in.
 */
async function startStranger(options: DemoOptions, demo: DemoService, outside: string) {
  const stranger = await startNumberedDemo({ ...options, isStranger: true });
  onTestFinished(() => stranger.stop());
  const home = demo.url;
  stranger.setAddresses({ internal: [home], external: options.serviceLogin ? stranger.url : outside });
  const handOver = async (from: DemoService, to: DemoService) => {
    await from.closeAddress(home);
    await to.openAddress('http', Number(new URL(home).port));
  };
  return {
    takeOver: () => handOver(demo, stranger),
    giveBack: () => handOver(stranger, demo),
    /** It knows no secret, and none of its cameras or doors can have been shown. */
    expectIgnorance() {
      expect(findLeaks(stranger.requests(), demo, OPERATOR)).toEqual([]);
      const asked = new Set(stranger.requests().map(({ path }) => path));
      expect([...asked].filter((path) => !QUESTIONS.includes(path))).toEqual([]);
    },
  };
}

const GATE: DemoOptions = { recorders: ['northGate'] };

test('a phone that is taken up in a dead spot shows its cameras once that is over, though no event tells it', async () => {
  const { device, page, home, watchBy } = await startAtHome(GATE);
  await device.sleep();
  await device.setOnline(false, false);
  await device.announce('resume');
  await page.getByText('Network error').first().waitFor(PATIENCE);
  await device.setOnline(true, false);
  await watchBy(home);
});

test.each<{ way: keyof typeof WAYS; lock: string; options: DemoOptions }>([
  { way: 'through a dead spot', lock: 'its recorder', options: GATE },
  { way: 'asleep', lock: 'its recorder', options: GATE },
  { way: 'asleep', lock: 'the web service', options: { recorders: ['warehouse'], serviceLogin: 'qdm' } },
])(
  'a stranger at the address of home learns nothing from a phone that comes $way, with a log-in to $lock',
  async ({ way, options }) => {
    const { demo, device, home, outside, watchBy } = await startAtHome(options);
    const { takeOver, giveBack, expectIgnorance } = await startStranger(options, demo, outside);
    const watchOutside = () => watchBy(outside).finally(expectIgnorance); // a leak tells more than a lack of video

    await travel(device, way, takeOver);
    await watchOutside();
    await device.load();
    await watchOutside();
    await travel(device, way, giveBack);
    await watchBy(home);
    expect(device.crashes).toEqual([]);
  },
);

test('where a stranger has the only address of a site, its cameras have no video until the phone is back home', async () => {
  const options: DemoOptions = { recorders: ['warehouse'] }; // open to all, as is that of the stranger
  const { demo, device, page, home, outside, watchBy } = await startAtHome(options, { login: undefined });
  const { takeOver, giveBack, expectIgnorance } = await startStranger(options, demo, outside);
  await demo.closeAddress(outside);
  await travel(device, 'through a dead spot', takeOver);
  await page.getByText('Cannot find video source').first().waitFor(PATIENCE);
  await openPage(page, 'Doors');
  expectIgnorance();

  await travel(device, 'through a dead spot', giveBack);
  await watchBy(home);
  expect(device.crashes).toEqual([]);
});

/**
 * A guard's night: alarms come whatever the guard does, and in the end each of them was seen, is still to be read, or is over.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import type { Link } from '../../../demo/site/incidents';
import {
  EventMonitorLinkSourceTypes as sourceTypes,
  EventMonitorLinkTargetTypes as targetTypes,
} from '../../../www/scripts/api-v2/head/eventTypes';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { bundleScript } from '../bundleScript';
import { seeMoving } from '../witness';
import { addDemo } from './addDemo';
import { build } from './build';
import { pressWithFinger, setHidden } from './hands';
import { listenFor, subscribe } from './notified';
import { button, openPage, panel, title } from './user';

const DEPOT = 2;
const PROFILE = 'Night Watch';
const OTHER_PROFILE = 'Day Watch';

/** The questions about what has triggered the links of a profile. */
const CHECKS = `${urls.eventMonitoring}/*`;

/** Milliseconds. */
const PATIENCE = { timeout: 30_000 };

/** Milliseconds that the guard has at least. It is 1.5 s by the client, which may draw the picture a moment after it has begun to count. */
const GLANCE = 1000;

/** The same for an event with its full time, which is 5 s. */
const FULL_TIME = 2000;

/** A link that motion at any camera triggers. Its events stay until somebody has dealt with them. */
const onMotion = (guid: string, target: Partial<Link['target']> = {}, changes: Partial<Link> = {}): Link => ({
  guid,
  priority: 5,
  confirm: false,
  timeout: 0,
  message: '',
  source: { id: '', type: sourceTypes.VideoMotion, extra: '', any: true },
  target: { value: '', type: targetTypes.Video, extra: '', folders: [], ...target }, // that very camera
  ...changes,
});

const picture = onMotion('picture');
/** Its events are over after a second. */
const chime = onMotion('chime', { type: targetTypes.Sound, value: 'Chime.wav' }, { timeout: 1 });
/** Its events are shown for five seconds, and so are those of the other profile's. */
const passing = onMotion('passing', {}, { timeout: 5 });
const visitor = onMotion('visitor', {}, { timeout: 5 });
const fence = onMotion('fence', { type: targetTypes.View, value: 'Fence' }, { priority: 1 });

/**
 * Waits for something that comes after the live page has shown a camera, and gives the milliseconds from the one to the other.
 * @param hasCome an expression for the page, which knows the camera's `panel` and the `texts` of all buttons
 */
const watch = (page: Page, camera: string, hasCome: string): Promise<number> =>
  page.evaluate(`new Promise((tell, fail) => {
    let shownAt;
    const look = () => {
      const panel = document.querySelector('main [data-slot][aria-label^="${camera}"]');
      const texts = [...document.querySelectorAll('button')].map(({ textContent }) => textContent);
      if (panel) shownAt ??= performance.now();
      if (shownAt && ${hasCome}) tell(performance.now() - shownAt);
      else requestAnimationFrame(look);
    };
    setTimeout(() => fail(new Error('${camera} is ' + (shownAt ? 'shown for too long.' : 'not shown.'))), ${PATIENCE.timeout});
    look();
  })`);

/** Until so many alarms are unread. */
const watchRead = (page: Page, camera: string, unread: number) =>
  watch(page, camera, `texts.includes('Events${unread}')`);

/** Until the live page shows something else. */
const watchEnd = (page: Page, camera: string) => watch(page, camera, '!panel');

async function runProfile(page: Page): Promise<void> {
  await openPage(page, 'Events', 'Profiles');
  await button(page, PROFILE).click();
  await title(page, 'Live').waitFor();
}

/** On the live page, it leads to the list, and tells that one alarm is unread there. */
const oneUnread = (page: Page) => page.getByRole('button', { name: /^Events\s*1$/ });

/** In the list. */
const unreadCards = (page: Page) => page.getByRole('article').filter({ hasText: 'Unread' });

test('of the alarms of a night, the guard has seen each one or finds it unread', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  demo.setNaturalEvents(false);
  const setLinks = (...events: Link[]) => demo.changeItem(DEPOT, 'profiles', PROFILE, { events });
  setLinks(picture, chime);
  await page.addInitScript(await bundleScript('test/inside/listSounds.ts'));
  await device.load();
  await title(page, 'Live').waitFor();

  let heard = 0;
  /** Somebody moves before these cameras, all at once. An alarm is heard as soon as the guard's phone knows of it. */
  const raise = async ({ guid }: Link, ...cameras: (keyof typeof cameraIds)[]) => {
    for (const camera of cameras)
      for (const link of [guid, chime.guid]) demo.triggerLink(DEPOT, link, cameraIds[camera]);
    heard += 1;
    await expect.poll(() => page.evaluate('listSounds().length'), PATIENCE).toBe(heard);
  };

  await runProfile(page);
  await openPage(page, 'Cameras');
  await raise(picture, 'mainGate', 'carPark');

  await openPage(page, 'Audio Devices');
  await button(page, 'Gate Speaker').click();
  await pressWithFinger(button(page, 'Talk'), async () => {
    await raise(picture, 'loadingDock');
    const said = demo.talkBack().length;
    await expect.poll(() => demo.talkBack().length, PATIENCE).toBeGreaterThan(said + 4);
  });

  await button(page, 'Back').click();
  await openPage(page, 'Live');
  expect(await watchRead(page, 'Loading Dock', 2)).toBeGreaterThan(GLANCE);

  await setHidden(page, true);
  demo.delay(CHECKS, 3000);
  demo.answerOne(CHECKS, { fault: 'cut' });
  await raise(picture, 'reception');
  demo.release(CHECKS);
  // Somebody makes a view and a link to it, and tries them at once.
  demo.addItem(DEPOT, 'views', 'Fence', 'Hall');
  demo.changeItem(DEPOT, 'views', 'Fence', { folder: [], panels: [cameraIds.fence, cameraIds.yard] });
  setLinks(picture, chime, fence);
  await raise(fence, 'fence');
  await panel(page, 'Loading Dock').waitFor();
  await setHidden(page, false);
  expect(await watchRead(page, 'North Fence', 3)).toBeGreaterThan(GLANCE);

  await page
    .getByRole('contentinfo')
    .getByRole('button', { name: /^Events/ })
    .click();
  const listEvents = () => page.getByRole('article').getByRole('heading').allTextContents();
  await expect.poll(listEvents, PATIENCE).toHaveLength(5);
  await button(page, 'Viewing: All').click();
  await page.getByRole('menuitemradio', { name: 'Unread' }).click();
  await expect
    .poll(listEvents, PATIENCE)
    .toEqual(['Motion - Main Gate', 'Motion - Car Park West', 'Motion - Reception']);

  await device.load(); // the phone has ended the application
  await page.getByRole('button', { name: /^Events\s*3\b/ }).waitFor(PATIENCE);
  expect(device.crashes).toEqual([]);
});

test('an alarm whose time runs out while the guard is on another page waits unread, and is shown once they ask for it', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  demo.setNaturalEvents(false);
  demo.changeItem(DEPOT, 'profiles', PROFILE, { events: [passing] });
  await device.load();
  await runProfile(page);

  await openPage(page, 'Cameras');
  demo.triggerLink(DEPOT, passing.guid, cameraIds.reception);
  demo.forgetRequests();
  const countChecks = () =>
    demo.requests().filter(({ path }) => path.startsWith(`${urls.eventMonitoring}/`)).length;
  await expect.poll(countChecks, PATIENCE).toBeGreaterThan(passing.timeout + 2); // the phone asks once a second

  await openPage(page, 'Live');
  await oneUnread(page).waitFor(PATIENCE);
  await seeMoving(page, 'Front Door'); // in the guard's own view
  await oneUnread(page).click();
  await unreadCards(page).getByRole('button', { name: 'Live' }).click();
  expect(await watchEnd(page, 'Reception')).toBeGreaterThan(FULL_TIME);
  await panel(page, 'Front Door').waitFor();
  expect(device.crashes).toEqual([]);
});

test.each([
  { profile: 'another profile', tapped: visitor },
  { profile: 'the running profile', tapped: passing },
])(
  'the guard taps one of two notifications, that of $profile, and sees its event for its full time, then the other',
  async ({ tapped }) => {
    const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
    demo.setNaturalEvents(false);
    demo.changeItem(DEPOT, 'profiles', PROFILE, { events: [picture, passing] });
    demo.changeItem(DEPOT, 'profiles', OTHER_PROFILE, { events: [visitor] });
    await device.load();
    await subscribe(page, 'Event Monitoring', PROFILE, OTHER_PROFILE);
    await expect.poll(() => demo.pushClients()[0]?.links.length, PATIENCE).toBe(3);
    const received = listenFor(demo, device);
    await runProfile(page);
    for (const camera of [cameraIds.mainGate, cameraIds.carPark])
      demo.triggerLink(DEPOT, picture.guid, camera);
    await oneUnread(page).waitFor(PATIENCE);

    await device.sleep();
    demo.triggerLink(DEPOT, tapped.guid, cameraIds.fence);
    demo.triggerLink(DEPOT, picture.guid, cameraIds.reception);
    await expect.poll(() => received.length, PATIENCE).toBe(4);
    demo.hold(CHECKS);
    await device.announce('resume');
    const watched = Promise.all([watchEnd(page, 'North Fence'), watchRead(page, 'Reception', 1)]);
    await device.tapNotification(received[2] ?? {});
    await panel(page, 'North Fence').waitFor(PATIENCE);
    demo.release(CHECKS); // they tell of the other one, which is newer
    const [fullTime, glance] = await watched;
    expect(fullTime).toBeGreaterThan(FULL_TIME);
    expect(glance).toBeGreaterThan(GLANCE);
    await oneUnread(page).click();
    await expect
      .poll(() => unreadCards(page).getByRole('heading').allTextContents(), PATIENCE)
      .toEqual(['Motion - Car Park West']);
    expect(device.crashes).toEqual([]);
  },
);

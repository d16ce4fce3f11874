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
import { addDemo } from './addDemo';
import { build } from './build';
import { pressWithFinger, setHidden } from './hands';
import { button, openPage, panel, title } from './user';

const DEPOT = 2;
const PROFILE = 'Night Watch';

/** The questions about what has triggered the links of a profile. */
const CHECKS = `${urls.eventMonitoring}/*`;

/** Milliseconds. */
const PATIENCE = { timeout: 30_000 };

/** Milliseconds that the guard has at least. It is 1.5 s by the client, which may draw the picture a moment after it has begun to count. */
const GLANCE = 1000;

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
const fence = onMotion('fence', { type: targetTypes.View, value: 'Fence' }, { priority: 1 });

/** Waits until so many alarms are unread, and gives the milliseconds for which the live page had shown a camera by then. */
const watchRead = (page: Page, camera: string, unread: number): Promise<number> =>
  page.evaluate(`new Promise((tell, fail) => {
    let shownAt;
    const look = () => {
      if (document.querySelector('main [data-slot][aria-label^="${camera}"]')) shownAt ??= performance.now();
      const texts = [...document.querySelectorAll('button')].map(({ textContent }) => textContent);
      if (shownAt && texts.includes('Events${unread}')) tell(performance.now() - shownAt);
      else requestAnimationFrame(look);
    };
    setTimeout(() => fail(new Error('${camera} is not read.')), ${PATIENCE.timeout});
    look();
  })`);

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

  await openPage(page, 'Events', 'Profiles');
  await button(page, PROFILE).click();
  await title(page, 'Live').waitFor();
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

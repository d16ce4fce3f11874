/** Watches live video as a newcomer does: sees it move, turns the page, steers a camera, and arranges the panels. */
import type { Locator, Page } from 'playwright';
import { expect, test, vi } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { seeMoving } from '../witness';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { dragWithFinger } from './finger';
import { pressWithFinger } from './hands';
import { button, openPage, panel, title } from './user';

const DEPOT = 2;
const TEST_ROOM = 20;

const PATIENCE = { timeout: 90_000, interval: 100 };
/**
 * Tries again while `look` gives something falsy, but an error thrown in it ends the wait at once.
 * As it looks every 100 milliseconds, a state that is shorter than that can be missed.
 */
const until = (look: () => unknown) => vi.waitUntil(look, PATIENCE);

/** A panel once it shows a live picture. */
const playing = (page: Page, camera: string) =>
  page.getByRole('main').getByRole('button', { name: new RegExp(`^${camera}(, motion)?$`) });

/** The cameras in the order in which their panels stand on the page. */
const sortByPlace = async (page: Page, ...cameras: string[]) => {
  // A panel that is not visible has no box and counts as standing at 0, 0, which would sort it to
  // the front. So ask only for cameras that are on the page.
  const places = await Promise.all(cameras.map((camera) => panel(page, camera).boundingBox()));
  return cameras.toSorted((one, other) => {
    const [a, b] = [places[cameras.indexOf(one)], places[cameras.indexOf(other)]];
    // Rows come first, and the place within the row decides only between panels of exactly the
    // same height on the page: with x and y, 300, 60 stands before 0, 400, but after 0, 60.
    return (a?.y ?? 0) - (b?.y ?? 0) || (a?.x ?? 0) - (b?.x ?? 0);
  });
};

async function middleOf(shown: Locator) {
  const { x = 0, y = 0, width = 0, height = 0 } = (await shown.boundingBox()) ?? {};
  return { x: x + width / 2, y: y + height / 2 };
}

/** The milliseconds for which the next page glides that turns. Scripts start no other animation. */
const TIME_GLIDE = `new Promise((resolve) => {
  const look = () => {
    const glide = document.getAnimations().find(({ constructor }) => constructor === Animation);
    if (glide) resolve(glide.effect.getTiming().duration);
    else requestAnimationFrame(look);
  };
  look();
})`;

test('the live page is watched, steered and arranged, and comes back as it was left', async () => {
  const site = { recorders: ['depot'], road: { speed: 300 } } as const;
  const { demo, device, page } = await addDemo(build, site, { hasMotion: true });
  await button(page, 'Menu').click();
  await page.getByRole('navigation').getByText('Live', { exact: true }).click();
  await seeMoving(page, 'Loading Dock');
  await checkAccessibility(page);

  // Not awaited here: the search has to be running before the finger turns the page, because it
  // finds a glide only while that lasts. Awaiting it at this point would block the test, as
  // nothing has turned yet.
  const glideTime = page.evaluate(TIME_GLIDE);
  await dragWithFinger(page, { x: 300, y: 300 }, { x: 60, y: 304 });
  expect(await glideTime).toBeGreaterThan(100);
  await panel(page, 'Container Yard').click();
  await button(page, 'Disable PTZ').waitFor();
  const position = () => demo.getPtzPosition(DEPOT, cameraIds.yard);
  const home = position();
  // The camera has to be seen moving first. Otherwise the wait for its standstill below could pass
  // at once, on a camera that has not started yet.
  await pressWithFinger(button(page, 'Right'), () => until(() => position().isMoving));
  await until(() => !position().isMoving);
  expect(position().pan).not.toBe(home.pan);
  await checkAccessibility(page);

  await button(page, 'PTZ Presets').click();
  await title(page, 'PTZ Presets').waitFor();
  await checkAccessibility(page);
  const turned = position();
  await page.getByRole('listitem').getByRole('button').last().click();
  // Both conditions are needed: a changed pan alone is already true halfway, and standstill alone
  // is also true before the camera sets off.
  await until(() => position().pan !== turned.pan && !position().isMoving);

  await playing(page, 'Container Yard').waitFor();
  await button(page, 'Share Frame').click();
  const { name, content } = await device.takeShared();
  expect(name).toMatch(/^Container_Yard-.*\.png$/);
  // A PNG file begins with one byte that is not text, followed by these three letters, hence bytes
  // 1 to 3.
  expect(content.subarray(1, 4).toString()).toBe('PNG');
  await button(page, 'Back').click();

  await button(page, 'Change Layout').click();
  await title(page, 'Layouts').waitFor();
  await checkAccessibility(page);
  await button(page, '2 panels').click();
  await title(page, 'Live').waitFor();
  // Listed in the order in which the new layout shows them. The drag below exchanges the two, so
  // after the reload the reverse of this list is expected.
  const shown = ['Car Park West', 'Reception'];
  expect(await sortByPlace(page, ...shown)).toEqual(shown);

  await button(page, 'View More').click();
  await page.getByRole('menuitem', { name: 'Edit Panels' }).click();
  await button(page, 'Done').waitFor();
  await checkAccessibility(page);
  const [dragged, target] = [panel(page, 'Car Park West'), panel(page, 'Reception')];
  await dragWithFinger(page, await middleOf(dragged), await middleOf(target));
  // Looks repeatedly, since the panels may change places some time after the finger has been
  // lifted. Leaving by Done before that could end the arranging too early.
  await until(async () => (await sortByPlace(page, ...shown))[0] === 'Reception');
  await button(page, 'Done').click();

  await page.reload();
  await title(page, 'Live').waitFor();
  // Waits for both pictures, so that the places are measured on panels that are there; a missing
  // one would count as 0, 0.
  for (const camera of shown) await playing(page, camera).waitFor();
  expect(await sortByPlace(page, ...shown)).toEqual(shown.toReversed());
  expect(device.crashes).toEqual([]);
});

test('a fisheye view shows its preset again after a pause in which its log-in has ended', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  await openPage(page, 'Cameras');
  await button(page, 'Canteen').click();
  await title(page, 'Live').waitFor();
  await panel(page, 'Canteen').click();
  await button(page, 'Enable Dewarp').click();
  await button(page, 'PTZ Presets').click();
  await title(page, 'PTZ Presets').waitFor();
  await page.getByText('Windows', { exact: true }).click();
  /** The views that were sent there. */
  const listRecalls = () => {
    const forms = demo.requests(urls.ptz).map(({ form }) => new Map(form));
    // A set of views, so that sending the preset to the same view again adds nothing: views 5, 5
    // give a size of 1, and 5, 5, 8 a size of 2. The wait for 2 below therefore needs a view with
    // a new number, not just another request.
    return new Set(forms.flatMap((form) => (form.get('preset') === '2' ? form.get('camera') : [])));
  };
  await until(() => listRecalls().size === 1);
  await button(page, 'Right').click(); // a step by hand, of which no web service tells where it has led
  await device.announce('pause');
  // Ended between pause and resume, so that the application has to find out on its return that its
  // log-in is gone, and with it the view it had.
  demo.endSessions();
  await device.announce('resume');
  await until(() => listRecalls().size === 2);
  await playing(page, 'Canteen').waitFor();
  // The lengths have to match too: one view is open at the end, so the one from before the pause
  // must not be left over.
  expect(demo.openViews(DEPOT)).toMatchObject([{ kind: 'dewarp' }]);
  expect(device.crashes).toEqual([]);
});

test('each panel plays the stream that fills it, and none does that nobody sees', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['testRoom'], hasFurtherStreams: true });
  await device.load();
  await seeMoving(page, 'Camera 1');
  const getStreams = () => Object.keys(demo.openStreamsByCamera(TEST_ROOM)).map(Number);
  /** 1 stands for the largest streams, and 301 for the smallest. */
  const getSizes = () => [...new Set(getStreams().map((id) => Math.floor(id / 100)))];
  // While panels change over, streams of both sizes can be open side by side. A single size among
  // several streams means that the change is complete.
  await until(() => getStreams().length > 1 && getSizes().length === 1);
  const before = getStreams();
  await panel(page, 'Camera 2').click();
  // The chosen camera fills the page, so the streams of the panels it hides have to be closed.
  await until(() => getStreams().length === 1);
  await button(page, 'Share Frame').click();
  // In a PNG file the width follows the letters IHDR as a big-endian number of four bytes, hence
  // the offset of 4 below. The last IHDR belongs to the last picture, if there are several.
  const { content } = await device.takeShared();
  // A panel of this size plays a smaller stream, so a second picture comes along.
  expect(content.readUInt32BE(content.lastIndexOf('IHDR') + 4)).toBe(1920);
  await button(page, 'Back').click();
  // Compares only how many there are.
  await until(() => getStreams().length === before.length);
  await button(page, 'Change Layout').click();
  await until(() => getStreams().length === 0);
  await button(page, 'Back').click();
  await seeMoving(page, 'Camera 1');
  expect(device.crashes).toEqual([]);
});

/** Exchanges the pictures of the first two panels, and has that of the third one stand still. */
const DISTURB = `(() => {
  const [one, other, third] = document.querySelectorAll('[data-shown]');
  const [screen, otherScreen] = [one.parentElement, other.parentElement];
  const [player, otherPlayer] = [screen.parentElement, otherScreen.parentElement];
  player.prepend(otherScreen);
  otherPlayer.prepend(screen);
  third.getContext('2d').drawImage = () => {};
})()`;

test('a picture under the name of another camera fails a journey, and so does one that stands still', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['testRoom'] });
  // Comes before the page is loaded, so that its first streams already keep to it. `DISTURB` stops
  // the third picture by way of its 2D canvas context.
  demo.limitFormats('jpeg');
  await device.load();
  // All three have to move without a fault first, so that the faults below can only come from the
  // disturbance.
  for (const number of [1, 2, 3]) await seeMoving(page, `Camera ${number}`);
  expect(device.crashes).toEqual([]);
  await page.evaluate(DISTURB);
  const faults = ['"Camera 1" shows Camera 2.', '"Camera 2" shows Camera 1.', '"Camera 3" stands still'];
  const expected = faults.map((fault) => expect.stringContaining(fault));
  // Exactly these three, in this order: a fault that is reported twice fails the test as well.
  await expect.poll(() => device.crashes, PATIENCE).toEqual(expected);
});

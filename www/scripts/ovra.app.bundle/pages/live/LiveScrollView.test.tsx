/*
 * Runs the scroll view of the live page in a browser against demo recorders, and checks which
 * cameras play, what stays with a camera when the list changes, and which place is remembered.
 * Each test begins with openScrollView, which returns once the first panels are drawn. A test then
 * acts by finger, by the list's scrollTop or through the action modules, and reads the outcome
 * from the page, the stores and the requests that the demo has counted. Much of that changes only
 * some time after the action, so it is polled; a plain expect stands where the value must already
 * be right.
 */
import { range } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { RecorderName } from '../../../../../demo/steering';
import { startDemo } from '../../../../../test/browser/demo';
import { fakeScreen, startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import UiStateActions from '../../actions/UiStateActions';
import { ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import PanelStore from '../../stores/PanelStore';
import StatusStore from '../../stores/StatusStore';
import type { LiveCamera } from '../../types/LiveCamera';
import { digitalPtzTypes } from '../../types/PtzTypes';

const { dewarp, none } = digitalPtzTypes;

const PHONE = [390, 844] as const;
const TABLET = [1024, 768] as const;

/** All recorders are used, without a password. */
const OPEN = { ...serverDefaults, useCredentials: false };

/** The live page with the scroll view of all cameras that these recorders have. */
async function openScrollView([width, height]: readonly [number, number], ...recorders: RecorderName[]) {
  // Screen and viewport get their size before the application starts, so its first layout is
  // already made for them.
  fakeScreen(width, height);
  await page.viewport(width, height);
  startFakePhone();
  const demo = await startDemo({ recorders, anyOrigin: true });
  const application = await startApplication(withServices({ url: demo.url, serverDefaults: OPEN }));
  // The layout is changed only once the live page is there, and the helper waits for a first
  // panel, so that tests can look panels up at once.
  await expect.poll(() => document.querySelector('[data-page="live"]')).toBeTruthy();
  PanelActions.setLayout({ id: 'live', layout: ScrollViewLayoutType });
  await expect.poll(panels).not.toHaveLength(0);
  return { demo, ...application };
}

/**
 * In document order, and only the rows that are drawn: far fewer than the cameras in the store.
 */
const panels = () => [...document.querySelectorAll('[data-page="live"] li button')];
/**
 * The name ends at the first comma of the label, so a camera whose own name has a comma would be
 * cut short.
 */
const nameOf = (panel: Element) => panel.getAttribute('aria-label')?.split(',')[0] ?? '';
/**
 * Throws for a panel that is not drawn. Within expect.poll that is just a failed try, elsewhere it
 * ends the test with the name.
 */
function panelOf(name: string): Element {
  const panel = panels().find((each) => nameOf(each) === name);
  if (!panel) throw new Error(`No panel shows ${name}.`);
  return panel;
}
/**
 * The canvas element itself. Tests compare it by identity, which tells a player that was kept from
 * a new one that looks the same.
 */
const playerOf = (name: string) => panelOf(name).closest('li')?.querySelector('canvas');
const placeOf = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect();
  return [x, y, width, height].map(Math.round);
};
/**
 * The element that scrolls, found upwards from the list by a part of its class name.
 */
const list = () =>
  document.querySelector('[data-page="live"] ul')?.closest('[class*="scrollbars"]') as Element;
/** What is seen at the top of the list. */
const firstName = () => {
  // The first panel that reaches more than a pixel below the upper edge. With the edge at 50, one
  // that ends at 50.5 is passed over and one that ends at 60 is taken.
  const { top } = list().getBoundingClientRect();
  return nameOf(panels().find((panel) => panel.getBoundingClientRect().bottom > top + 1) as Element);
};
const nextFrame = () => new Promise(requestAnimationFrame);

test('only cameras near the screen play, none that flies past does, and 300 leave nothing open', async () => {
  const { demo } = await openScrollView(PHONE, 'campus', 'campus', 'campus');
  // Compared as one object, so that a stream, a status subscription or a canvas left behind by a
  // row that is gone makes the test fail.
  const count = async () => ({
    streams: await demo.openStreams(),
    polled: StatusStore.getCameraSubscriptions().length,
    players: document.querySelectorAll('canvas').length,
  });
  await expect.poll(() => PanelStore.getCameras('live').length).toBeGreaterThan(250);
  const near = panels().map(nameOf);
  expect(near.length).toBeLessThan(10);
  // Some play a smaller stream at first, and change it once the size of their panel is known.
  const wanted = PanelStore.getCameras('live').slice(0, near.length);
  // The camera parameter of each video request since the requests were last forgotten.
  const asked = async () =>
    (await demo.requests('video.web')).map(({ query }) => Object.fromEntries(query).camera);
  // Requests name a camera by the last part of its key, behind the last bar.
  const ids = wanted.map(({ camera }) => camera.key.split('|').at(-1));
  await expect.poll(asked).toEqual(expect.arrayContaining(ids));
  const atRest = { streams: near.length, polled: near.length, players: near.length };
  await expect.poll(count).toEqual(atRest);

  // From here on, only what the scrolling itself asks for is counted.
  await demo.forgetRequests();
  const far = list().scrollHeight;
  // Else each frame of a busy machine would be long enough for the list to come to rest.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Brings the real timers back even if an expectation fails before the test does so itself.
  onTestFinished(() => void vi.useRealTimers());
  // Down and up again. For a height of 10000 the stops are 0, 4000, 8000, 10000, 6000, 2000 and 0;
  // the last is added by hand, as range leaves out its end.
  for (const step of [...range(0, far, 4000), ...range(far, 0, -4000), 0]) {
    list().scrollTop = step;
    await nextFrame();
  }
  expect(await demo.requests('video.web')).toEqual([]);
  // Lets the timers that the scrolling has set run out while they are still the fake ones, which
  // no longer fire by themselves once the real ones are back.
  vi.advanceTimersByTime(150);
  vi.useRealTimers();
  await expect.poll(() => panels().map(nameOf)).toEqual(near);
  await expect.poll(count).toEqual(atRest);

  list().scrollTop = far / 2;
  await expect.poll(demo.openStreams).toBeGreaterThan(near.length); // as many rows before those on the screen as after
});

test('a panel grows over the page with its player, and goes back to its very row', async () => {
  const { demo } = await openScrollView(PHONE, 'testRoom');
  list().scrollTop = 300;
  await expect.poll(demo.openStreams).toBe(8); // those on the screen, and some before and after them
  // Both are taken before the tap, to compare with after the panel has grown and shrunk.
  const [player, row] = [playerOf('Camera 4'), placeOf(panelOf('Camera 4'))];

  await finger.tap(panelOf('Camera 4'));
  await expect.poll(() => placeOf(panelOf('Camera 4'))).toEqual(placeOf(list()));
  expect(playerOf('Camera 4')).toBe(player);
  // While one panel is grown, the others stay in the page but are inert.
  const free = panels().filter((panel) => !panel.closest('[inert]'));
  expect(free.map(nameOf)).toEqual(['Camera 4']);

  // Without a slot, this ends the focus.
  PanelActions.setFocusCamera({ groupId: 'live' });
  await expect.poll(() => placeOf(panelOf('Camera 4'))).toEqual(row);
  expect([playerOf('Camera 4'), await demo.openStreams()]).toEqual([player, 8]);
});

test('a panel stays grown while it shows a digital-PTZ view of its camera, and after that', async () => {
  await openScrollView(PHONE, 'depot');
  list().scrollTop = 1700;
  await expect.poll(() => panels().map(nameOf)).toContain('Canteen');
  const inFocus = () => PanelStore.getFocusCamera('live');
  // Returns the focus after the tap, so the poll below stops tapping as soon as a panel has it.
  const tap = () => finger.tap(panelOf('Canteen')).then(inFocus);
  await expect.poll(tap, { interval: 150 }).toBeTruthy(); // a tap just after the scrolling only stops the list
  const { camera, slot } = inFocus() as LiveCamera;
  // Read through the focus: if the panel shrank, there would be no camera here and the type would
  // be undefined instead of dewarp.
  const typeInFocus = () => inFocus()?.camera.getDigitalPtzType();

  PanelActions.createDigitalPtzForSlot({ id: 'live', slot, camera, type: dewarp });
  await expect.poll(typeInFocus).toBe(dewarp);
  PanelActions.deleteDigitalPtzForSlot({ id: 'live', slot });
  await expect.poll(typeInFocus).toBe(none);
});

test('a digital-PTZ view ends while its camera is left out of the list, and is made again after that', async () => {
  await openScrollView(PHONE, 'depot');
  // Undefined also when the list does not hold the camera, which is what the filtered list is
  // checked for below.
  const getType = () =>
    PanelStore.getCameras('live')
      .find(({ camera }) => camera.name === 'Canteen')
      ?.camera.getDigitalPtzType();
  await expect.poll(getType).toBe(none);
  const canteen = PanelStore.getCameras('live').find(({ camera }) => camera.name === 'Canteen') as LiveCamera;
  PanelActions.createDigitalPtzForSlot({ id: 'live', ...canteen, type: dewarp });
  await expect.poll(getType).toBe(dewarp);

  UiStateActions.setListSelection({ id: 'live', selected: 'ptz' });
  await expect.poll(getType).toBe(undefined);
  // No second call creates the view: it has to come back with the camera alone.
  UiStateActions.setListSelection({ id: 'live', selected: 'all' });
  await expect.poll(getType).toBe(dewarp);
});

test('the next run opens the list where it was left', async () => {
  const { restart } = await openScrollView(PHONE, 'testRoom', 'campus', 'campus');
  await expect.poll(() => PanelStore.getCameras('live').length).toBeGreaterThan(200);
  list().scrollTop = 219 * 120;
  // The callback that sets the start index also writes the place to storage, so past 100 there is
  // a place to come back to.
  await expect.poll(StatusStore.getStartIndex).toBeGreaterThan(100);
  const left = firstName();
  await restart();
  // While the new run has no panels yet, the length 0 is compared instead, as firstName would fail
  // without a list.
  await expect.poll(() => panels().length && firstName()).toBe(left);
});

test('zoom, focus and player stay with their camera while others join and leave', async () => {
  await openScrollView(PHONE, 'warehouse', 'testRoom');
  await expect.poll(() => PanelStore.getCameras('live').length).toBeGreaterThan(16);
  const roi = { left: 0, top: 0, width: 2000, height: 2000 };
  const slotOf = (name: string) =>
    PanelStore.getCameras('live').find(({ camera }) => camera.name === name)?.slot ?? -1;
  await expect.poll(() => playerOf('Camera 2')).toBeTruthy();
  const player = playerOf('Camera 2');
  // The zoom is set under the slot that the camera has while both recorders are listed.
  PanelActions.setPanelRoi({ id: 'live', slot: slotOf('Camera 2'), roi });

  ServerActions.disableServer(serverNamed('Warehouse'));
  // Without the other recorder's cameras, Camera 2 is the second in the list, and its zoom must be
  // found under that number.
  await expect.poll(() => slotOf('Camera 2')).toBe(1);
  expect(PanelStore.getRoiForSlot('live', 1)).toEqual(roi);
  await finger.tap(panelOf('Camera 2'));
  await expect.poll(() => PanelStore.getFocusCamera('live')?.slot).toBe(1);

  ServerActions.enableServer(serverNamed('Warehouse'));
  await expect.poll(() => PanelStore.getCameras('live').length).toBeGreaterThan(16);
  // The slots shift again, and the focus has to follow the camera, not number 1.
  await expect.poll(() => PanelStore.getFocusCamera('live')?.camera.name).toBe('Camera 2');
  // The panel in focus is higher, with the picture in its middle.
  expect(PanelStore.getRoiForSlot('live', slotOf('Camera 2'))).toMatchObject({ left: 0, width: 2000 });
  expect(playerOf('Camera 2')).toBe(player);
});

test('a tablet has two panels in a row, and reports panels, not rows', async () => {
  await openScrollView(TABLET, 'testRoom');
  const width = Math.round(list().clientWidth / 2);
  const [, top] = placeOf(panelOf('Camera 1'));
  expect(placeOf(panelOf('Camera 2'))).toEqual([width, top, width, 288]);

  // With two panels in a row, Camera 5 begins the third row. Its panel has index 4, whereas a
  // count of rows would give 2.
  list().scrollTop = placeOf(panelOf('Camera 5'))[1] ?? 0;
  await expect.poll(() => StatusStore.getVisiblePanels()[0]).toBe(4);
  const last = StatusStore.getVisiblePanels().at(-1) ?? 0;
  expect(StatusStore.getVisiblePanels()).toEqual(range(4, last + 1));
  expect(StatusStore.getStartIndex()).toBe(4);
  // The place is stored as the key of the first visible camera, not as a number.
  expect(localStorage.getItem('liveScrollViewCamera')).toBe(
    PanelStore.getCameraForSlot('live', 4)?.camera.key,
  );
});

test('without cameras it says so, and the menu stays in reach', async () => {
  await openScrollView(PHONE, 'testRoom');
  await page.getByRole('button', { name: 'Viewing: All' }).click();
  // The scroll view leaves the live entry out of its own menu.
  expect(
    page
      .getByRole('menuitemradio')
      .elements()
      .map(({ textContent }) => textContent),
  ).not.toContain('Live');
  // None of this recorder's cameras is in that selection, so the list becomes empty.
  await page.getByText('PTZ', { exact: true }).click();
  await expect.element(page.getByText('No available Cameras')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Viewing: PTZ' })).toBeVisible();
});

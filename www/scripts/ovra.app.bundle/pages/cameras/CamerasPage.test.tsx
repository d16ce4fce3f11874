/*
 * Runs the cameras page in a real browser against demo recorders, and checks what its filter
 * finds, what a tap puts on the live page, and how often it is drawn. Each test starts with
 * openPage, which connects, renders and waits until the cameras are counted. After that the tests
 * type and tap as a user would, or send actions where something comes from outside. The live page
 * itself isn't rendered, so its panels, focus and tour are read from the stores.
 */
import { Profiler } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { RecorderName } from '../../../../../demo/steering';
import { calmDown, connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import CameraActions from '../../actions/CameraActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import UiStateActions from '../../actions/UiStateActions';
import { LayoutTypes, ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { CamerasPage } from './CamerasPage';

const id = PanelGroupTypes.live;

/** The page on a phone that is connected to recorders with a hundred cameras each. */
async function openPage(...others: readonly RecorderName[]) {
  const { service } = await connectSite({ recorders: ['campus', ...others] });
  await page.viewport(390, 844);
  // An object and not a number, so that the caller sees it go on counting after openPage has
  // returned.
  const drawn = { times: 0 };
  const onRender = () => {
    drawn.times += 1;
  };
  const { container } = render(
    <Profiler id="page" onRender={onRender}>
      <CamerasPage />
    </Profiler>,
  );
  // Fills the viewport, so that the page has the size of the phone's screen and not that of its
  // content.
  container.style.cssText = 'position: fixed; inset: 0';
  // Each recorder brings 119 cameras, so one more makes it 238. Nothing may be typed or tapped
  // before they are all listed.
  await see(`Displaying ${119 * (1 + others.length)} cameras.`);
  return { service, drawn };
}

/** How often the page has been drawn, once all that came before is on it. */
async function countWhenCalm(drawn: { times: number }): Promise<number> {
  await calmDown();
  // No count can be -1, so the first look never passes for calm: it takes two looks in a row with
  // the same number.
  let last = -1;
  const isCalm = () => {
    const before = last;
    last = drawn.times;
    return last === before;
  };
  await expect.poll(isCalm).toBe(true);
  return last;
}

const see = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();
const findRows = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Replaces what was typed before, so an empty text lifts the filter.
 */
const type = (text: string) => userEvent.fill(page.getByLabelText('Filter', { exact: true }), text);
/**
 * The names in the live group, in the order in which the store lists its cameras.
 */
const showsLive = () => PanelStore.getCamerasArray(id).map(({ name }) => name);

// Case doesn't matter, and a dot is just a dot: as a pattern, "library.gate" would find the
// Library Gate. The toolbar counts cameras and not rows, hence 2 cameras but 2 + 1 rows for the
// entrance.
test.each<{ typed: string; counted: string; rows: Record<string, number> }>([
  {
    typed: 'library entrance',
    counted: 'Displaying 2 of 119 cameras.',
    rows: { 'Library Entrance': 2, 'Library Entrance, small': 1 },
  },
  {
    typed: 'LIBRARY ENTRANCE, SMALL',
    counted: 'Displaying 2 of 119 cameras.',
    rows: { 'Library Entrance': 2, 'Library Entrance, small': 1 },
  },
  { typed: 'library reception', counted: 'Displaying 0 of 119 cameras.', rows: { 'Library Reception': 0 } },
  { typed: 'library.gate', counted: 'Displaying 0 of 119 cameras.', rows: { 'Library Gate': 0 } },
])('"$typed" finds $rows', async ({ typed, counted, rows }) => {
  await openPage();
  await type(typed);
  await see(counted);
  for (const [name, count] of Object.entries(rows)) {
    // Polled, since the list may be drawn a moment after the count. For a name with 0 rows, the
    // awaited count above shows that the filter has been applied.
    await expect.poll(() => findRows(name).elements()).toHaveLength(count);
  }
});

test('a tap shows the camera live, beside the first others where nobody has been there before', async () => {
  const { service } = await openPage('campus');
  // Without video. The first recorder has a copy in the cloud, which counts as some.
  await type(`fence ${service.name} campus 2`);
  // There must be exactly one such row, as a click on several fails. That is why the filter names
  // the recorder too.
  await findRows('Library Fence').click();
  // The tap on a camera without video has left the live page as it was.
  expect(showsLive()).toEqual([]);

  await type('library gate');
  await findRows('Library Gate').first().click();
  expect(showsLive()[0]).toBe('Library Gate');
  // Four different cameras: the one picked, in front, and three that fill the other panels.
  expect(new Set(showsLive()).size).toBe(4);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('live');

  // Lifts the filter, since the counts below are of the whole choice and have no "of".
  await type('');
  // The four cameras on the live page make five with the further stream. Only the one that was
  // tapped is recent: those that came along with it aren't.
  for (const [selected, counted] of [
    ['live', 'Displaying 5 cameras.'], // one of them has a further stream
    ['recent', 'Displaying 1 camera.'],
  ] as const) {
    UiStateActions.setListSelection({ id: 'cameras-page-list', selected });
    await see(counted);
    await expect.element(findRows('Library Gate')).toBeVisible();
  }
});

// The selected panel is 2 in every case, but the scroll view shows the picked camera alone, in
// slot 0. A focus on another panel is lifted, while one on the selected panel stays there.
test.each([
  { layout: 'a grid', chosen: LayoutTypes[3], focus: 1, slot: 2 },
  { layout: 'a grid with that panel in focus', chosen: LayoutTypes[3], focus: 2, slot: 2, focusAfter: 2 },
  { layout: 'the scroll view', chosen: ScrollViewLayoutType, focus: 1, slot: 0 },
])(
  'from $layout a camera is picked for the selected panel, and is seen whatever was in focus or on tour',
  async ({ chosen, focus, slot, focusAfter }) => {
    await openPage();
    const find = (name: string) => CameraStore.getCameras().find((camera) => camera.name === name);
    PanelActions.setLayout({ id, layout: chosen });
    // The index is the slot: the yard gets 0, the entrance 1 and the fence 2, so the fence is in
    // the selected panel.
    for (const [place, name] of ['Library Yard', 'Library Entrance', 'Library Fence'].entries())
      PanelActions.setCamera({ id, camera: find(name), slot: place });
    PanelActions.setSelectedPanelSlot({ id, slot: 2 });
    PanelActions.setFocusCamera({ groupId: id, ...PanelStore.getCameraForSlot(id, focus) });
    TourActions.setTour({ id, tour: new KZWEB2.Tour('Round'), itemId: 'Round' });

    await type('library gate');
    await findRows('Library Gate').first().click();
    // In a grid the first two cameras stay and the gate replaces the fence. With slot 0 the slice
    // is empty, which leaves just the gate.
    expect(showsLive()).toEqual(['Library Yard', 'Library Entrance'].slice(0, slot).concat('Library Gate'));
    expect(PanelStore.getFocusCamera(id)?.slot).toBe(focusAfter);
    // The selection is used up by the pick, so the next one doesn't land in the same panel
    // unasked.
    expect(PanelStore.getSelectedPanelSlot(id)).toBe(undefined);
    expect(TourStore.getActiveTourId(id)).toBe(undefined);
  },
);

test.each(['all', 'ptz', 'live', 'recent'])(
  'with the choice "%s", motion draws nothing, but a new name does',
  async (selected) => {
    const { drawn } = await openPage();
    const yard = CameraStore.getCameras().find(({ name }) => name === 'Library Yard');
    if (!yard) throw new Error('There is no yard.');
    await type('yard');
    // Puts the yard on the live page and among the recent cameras, so that it has a row under
    // those choices too.
    await findRows('Library Yard').click();
    UiStateActions.setListSelection({ id: 'cameras-page-list', selected });

    const server = serverNamed('Campus');
    let isMoving = false;
    const countDrawn = async () => {
      // Whatever is still to be drawn from before must be done by now, or it would count as caused
      // by the motion.
      const before = await countWhenCalm(drawn);
      // Turned round each time, so that every status differs from the last. The same one again
      // could leave the page alone for that reason only.
      isMoving = !isMoving;
      const status = CameraStore.getSourceCameras(server).map(
        (camera) => new KZWEB2.StatusCameraItem(camera, isMoving),
      );
      ServerActions.fetchStatusSuccess(server, new KZWEB2.Status(server, status));
      ServerActions.performKeepAliveSuccess(server);
      // Gives the page the time to draw before its count is read.
      await nextTurn();
      return drawn.times - before;
    };
    await expect.poll(countDrawn).toBe(0); // something else may be drawn at that very moment, but not each time

    // Shows that the page does still follow its stores: one that never draws again would have
    // passed the check above. The new name also matches "yard", so the filter keeps the row.
    CameraActions.setCameraNameSuccess({ camera: yard, name: 'Ship Yard' });
    await expect.element(findRows('Ship Yard')).toBeVisible();
  },
);

// The user has the first camera in slot 0 and has chosen slot 1 when the event puts the second
// camera on the live page. The list goes on marking the user's own cameras. The pick then brings
// back their view and lands in slot 1, so the event's camera is gone and the first and third are
// shown.
test('an event that comes while the user picks a camera costs them neither their view, nor its marks, nor the choice', async () => {
  await openPage();
  const [first, second, third] = CameraStore.getCameras();
  if (!first || !second || !third) throw new Error('The campus has a hundred cameras.');
  PanelActions.setLayout({ id, layout: LayoutTypes[1] });
  PanelActions.setCameras({ id, cameras: [{ camera: first, slot: 0 }] });
  PanelActions.setSelectedPanelSlot({ id, slot: 1 });
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink());
  const panels = { layout: LayoutTypes[0], cameras: [{ camera: second, slot: 0 }] };
  EventMonitoringActions.setRestoreAction();
  EventMonitoringActions.showEvent({ event, panels });
  expect(showsLive()).toEqual([second.name]);
  // Rows of cameras that are on the live page carry aria-current.
  const getMarked = () =>
    [...document.querySelectorAll('[aria-current]')].map(({ textContent }) => textContent);
  await expect.poll(getMarked).toEqual([first.name]);
  await findRows(third.name).first().click();
  expect(showsLive()).toEqual([first.name, third.name]);
});

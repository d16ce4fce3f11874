/*
 * Drives the search set-up page in a real browser against the real stores, from the cameras it
 * suggests to the request that a tap on "Search" sends. A test connects a recorder where it needs
 * one, puts a start and sources into the selection, opens the page, and then reads either the
 * page, the stores or the payload of the search action. The stores are shared by the tests, so
 * they are reset before each one. Where a time zone matters, it has to be set before the recorder
 * is connected and before dates are made, because both read the zone of the device.
 */
import { Moment } from '@brinmoor/recordings';
import { StrictMode } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import { seeLive } from '../../../../../test/browser/seeLive';
import { setTimeZone } from '../../../../../test/browser/setTimeZone';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ArchiveActions from '../../actions/ArchiveActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions, { type SearchRequest } from '../../actions/SearchActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import type { PageType } from '../../libs/PageTypes';
import { USUAL_START } from '../../libs/search/SearchUtils';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import SearchStore from '../../stores/SearchStore';
import { type ArchiveTarget, ArchiveTargetType } from '../../types/ArchiveTarget';
import { AudioDevice } from '../../types/AudioDevice';
import { Camera } from '../../types/Camera';
import { getServerKey } from '../../types/StoreUtils';
import { openSetUpPage } from '../../utils/search/openSetUpPage';
import { SearchSelectionPage } from './SearchSelectionPage';

const HOUR = 3_600_000;
const { setItems, setSearchDate, setInitialSearch } = SearchSelectionActions;
/**
 * The match is exact because "Search" would otherwise also find "Previous Searches".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Buttons are looked up by `aria-disabled`, not by the `disabled` attribute. The result is a
 * promise, so a call without `await` checks nothing in time.
 */
const isDisabled = (name: string) => expect.element(button(name)).toHaveAttribute('aria-disabled', 'true');
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
const open = () => {
  // In development, strict mode runs effects twice on mounting, so the page must bear having its
  // first suggestion queued a second time.
  const { container } = render(
    <StrictMode>
      <SearchSelectionPage />
    </StrictMode>,
  );
  // Pinned to all four edges, the container gives the page the whole viewport to lay itself out
  // in.
  container.style.cssText = 'position: fixed; inset: 0';
};

/** What a tap on the search button asks for. */
async function search() {
  // The wait begins before the tap; begun afterwards, it could miss an action that is dispatched
  // during the tap.
  const searched = nextAction(SearchActions.getSearch);
  await button('Search').click();
  return (await searched).payload as SearchRequest;
}

beforeEach(() => {
  // The reset comes first, since the page suggests live cameras only while the selection is
  // untouched. The two page changes then make the set-up page the current one, reached from the
  // live page.
  ApplicationActions.resetAllData();
  ApplicationActions.changePage('live');
  ApplicationActions.changePage('searchSelection');
});

/** A connected recorder whose cameras have video, and what its web service may search of the cloud. */
function connect({ gmtOffset = -new Date().getTimezoneOffset() / 60, hasCopies = false } = {}) {
  // By default the recorder shares the device's offset. `getTimezoneOffset` counts minutes the
  // other way round, so Kathmandu's -345 becomes 5.75. The default is worked out at each call,
  // hence after any `setTimeZone` that precedes it.
  const recorder = connectRecorder();
  const { server } = recorder;
  server.gmtOffset = gmtOffset;
  server.macAddress = '00-16-3E';
  for (const camera of CameraStore.getSourceCameras(server)) camera.video = true;
  const target: ArchiveTarget = {
    id: 5,
    serverKey: getServerKey(server),
    type: ArchiveTargetType.cloud,
    enabled: true,
    config: { search: { enabled: true, address: 'https://cloud.example', username: '', password: '' } },
  };
  // Copies in the cloud count only for a recorder with a log-in of its own, so the flag goes
  // together with the archive target.
  server.loginRequired = hasCopies;
  if (hasCopies) ArchiveActions.fetchArchiveTargetsSuccess(server, [target]);
  const find = (id: number) => {
    const camera = CameraStore.getCameras().find(({ name }) => name === `Camera ${id}`);
    // A missing camera ends the test here with a clear message, not later with an undefined item
    // in the selection.
    if (!camera) throw new Error(`There is no camera ${id}.`);
    return camera;
  };
  return { ...recorder, find, microphone: new AudioDevice(recorder.audioDevice), target };
}

test('whoever comes here first finds the cameras of the live page chosen, and only taps "Search"', async () => {
  const { server, find } = connect();
  setInitialSearch({ start: new Moment(new Date(Date.now() - 100 * HOUR)), items: [] }); // the application has been open for days
  const view = CameraStore.getSourceCameraById(server, 3)?.cloneCamera();
  if (!view) throw new Error('There is no camera.');
  view.id = 'view';
  // One view of camera 3 fills two slots. The list is expected to name it once, under its source's
  // name and at its first place: 1, 3, 2.
  const shown = [find(1), new Camera(view), find(2), new Camera(view)];
  PanelActions.setCameras({ id: 'live', cameras: shown.map((camera, slot) => ({ camera, slot })) });
  open();
  const names = ['Camera 1', 'Camera 3', 'Camera 2'];
  const rows = page.getByRole('listitem');
  await expect.poll(() => rows.elements().map(({ textContent }) => textContent)).toEqual(names);
  await expect.element(page.getByText('Timezone')).not.toBeInTheDocument();
  // Nothing has been searched since the reset, so there is no history to open. The search below
  // adds its first entry.
  await isDisabled('Previous Searches');

  const { items, start, end } = await search();
  expect(items.map(({ name }) => name)).toEqual(names);
  // The start is the usual one of an hour ago, not the stale one of 100 hours ago; the second hour
  // is only leeway.
  expect(Date.now() - start.getTime()).toBeLessThan(2 * HOUR);
  expect(Date.now() - end.getTime()).toBeLessThan(10_000);
  expect(getPage()).toBe('search');
  expect(SearchSelectionStore.getHistory()).toHaveLength(1);
});

test('what is chosen has the name that its recorder gives it now, and goes when it is deleted there', async () => {
  const { server, find } = connect();
  setItems([find(1), find(2)]);
  open();
  const rows = () =>
    page
      .getByRole('listitem')
      .elements()
      .map(({ textContent }) => textContent);
  await expect.poll(rows).toEqual(['Camera 1', 'Camera 2']);
  // The new list has camera 2 alone, under another name. Camera 1 must therefore vanish from the
  // selection, and camera 2 must be shown as "Gate" without being chosen again.
  ServerActions.fetchCamerasSuccess(server, [new KZWEB2.Camera(server, 2, 0, 'Gate')]);
  await expect.poll(rows).toEqual(['Gate']);
});

test('without anything chosen, the next step is to choose', async () => {
  connect();
  open();
  await isDisabled('Search');
  await button('Select Cameras').click();
  expect(getPage()).toBe('searchCameras');
});

test.each<{ device: string; gmtOffset: number; zone: string; start: string; end: string }>([
  {
    device: 'America/New_York',
    gmtOffset: 5.75,
    zone: 'Server Time (GMT+5:45)',
    start: '2026-03-08T02:15Z',
    end: '2026-03-08T06:15Z',
  },
  {
    device: 'Europe/Berlin',
    gmtOffset: 0,
    zone: 'Server Time (GMT+0:00)',
    start: '2026-03-08T08:00Z',
    end: '2026-03-08T12:00Z',
  },
])(
  'in $device, a start can be meant in the time of a recorder at GMT $gmtOffset',
  async ({ device, gmtOffset, zone, start, end }) => {
    // The local date below is read in this zone, so 8:00 means 8:00 in New York or Berlin until
    // the clock is switched.
    await setTimeZone(device);
    const { find, microphone } = connect({ gmtOffset });
    setInitialSearch({ start: new Moment(new Date(2026, 2, 8, 8)), items: [microphone, find(1)] });
    open();
    // The tap keeps the digits and changes the instant. 8:00 at GMT+5:45 is 02:15Z, and four hours
    // later it is 06:15Z; at GMT+0:00 the same digits give 08:00Z and 12:00Z.
    await button('Timezone').click();
    await expect.element(button('Timezone')).toHaveAccessibleDescription(zone);
    await expect.element(button('Start')).toHaveAccessibleDescription('03/08/2026 08:00 AM');

    expect(await search()).toMatchObject({
      start: new Date(start),
      end: new Date(end),
      clock: { offset: gmtOffset },
    });
    // The history keeps the instant as meant on the recorder's clock, not 8:00 of the device.
    expect(SearchSelectionStore.getHistory()[0]?.start.instant).toEqual(new Date(start));
  },
);

test('another start keeps the wish for the time of the recorder, also before one is chosen', async () => {
  // No recorder is connected, so there is no foreign clock to go by. The picker hands over a start
  // only, and the wish must survive because the page merges that change into the stored date.
  setSearchDate({ start: new Moment(new Date(2026, 2, 8, 8)), useServerTime: true });
  open();
  await button('Start').click();
  await button('OK').click();
  // The picker has to be gone before the store is read, so that its result has been taken over.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(SearchSelectionStore.getSearchDate().useServerTime).toBe(true);
});

test('the time of the device follows its clock: also its name, and the four hours that are searched', async () => {
  await setTimeZone('Europe/Berlin');
  const { find } = connect({ gmtOffset: -3.5 });
  setInitialSearch({ start: new Moment(new Date('2026-03-28T23:30Z')), items: [find(1)] });
  open();
  await expect.element(button('Timezone')).toHaveAccessibleDescription('Client Time (GMT+1:00)');
  // The start is 00:30 in Berlin, shortly before summer time begins. Four hours on by the clock it
  // is 04:30, now at GMT+2, which is 02:30Z: only three hours have really passed.
  expect(await search()).toMatchObject({ end: new Date('2026-03-29T02:30Z') });
  // The device's clock has no fixed offset, since its offset depends on the date.
  expect(SearchStore.getClock().offset).toBe(undefined);

  setSearchDate({ start: new Moment(new Date('2026-06-28T23:30Z')), useServerTime: false });
  await expect.element(button('Timezone')).toHaveAccessibleDescription('Client Time (GMT+2:00)');
});

test('a start that is still to come is refused in the zone in which it is meant', async () => {
  await setTimeZone('Asia/Kathmandu');
  const { find } = connect({ gmtOffset: 0 });
  // An hour ago in Kathmandu is in the past. The same digits at GMT+0:00 lie 5:45 later, thus 4:45
  // ahead of now, which brings the alert after the tap.
  const start = new Moment(new Date(Date.now() - HOUR));
  setInitialSearch({ start, items: [find(1)] });
  open();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await button('Timezone').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Start Time Exceeds Current Time');
  await isDisabled('Search');

  await button('Start').click();
  await expect.element(page.getByRole('status')).toHaveTextContent('Latest:');
  await button('Cancel').click();
  await button('Reset').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // The reset restores both the initial start and the device's clock; restoring one of them alone
  // would leave a different instant.
  expect(SearchSelectionStore.getSearchDate()).toEqual({ start, useServerTime: false });
});

test('a search that begins just now can be made where the clock of the recorder is behind', async () => {
  const { find } = connect();
  seeLive(find(1), -HOUR);
  setInitialSearch({ start: new Moment(new Date(Date.now() - HOUR / 2)), items: [find(1)] });
  open();
  const { start, end } = await search();
  // A precision of -4 allows a difference of up to 5 seconds. The search runs from half an hour
  // ago up to the device's now, although the recorder's clock hasn't even reached the start.
  expect(end.getTime() - start.getTime()).toBeCloseTo(HOUR / 2, -4);
});

test('the newest minutes of a recorder whose clock is ahead can be searched from', async () => {
  const { find } = connect();
  seeLive(find(1), HOUR);
  setInitialSearch({ start: new Moment(new Date(Date.now() + HOUR / 2)), items: [find(1)] });
  open();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // Confirming the picker without a change must leave the start where it is. Were it pulled back
  // to the device's now, the span below would be a whole hour instead of half of one.
  await button('Start').click();
  await button('OK').click();
  const { start, end } = await search();
  expect(end.getTime() - start.getTime()).toBeCloseTo(HOUR / 2, -4);
  expect(SearchStore.getAskedAt()?.getTime()).toBeCloseTo(end.getTime(), -4); // as far as the timeline has a scale
});

test('a start that nobody has chosen stays an hour ago, whichever clock shows it', async () => {
  await setTimeZone('Asia/Kathmandu');
  const { find } = connect({ gmtOffset: 0 });
  // `USUAL_START` is a number and not a moment, by which the page knows that nobody has chosen it.
  // Switching the clock then changes only the clock; kept digits would put the start 4:45 into the
  // future.
  setInitialSearch({ start: USUAL_START, items: [find(1)] });
  open();
  await button('Timezone').click();
  await expect.element(button('Timezone')).toHaveAccessibleDescription('Server Time (GMT+0:00)');
  expect(Date.now() - SearchSelectionStore.getStart().instant.getTime()).toBeCloseTo(HOUR, -4);
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('the preferred source can be chosen where the selection has two', async () => {
  const { find, server, microphone, target } = connect({ hasCopies: true });
  setItems([microphone]);
  open();
  const isPressed = (name: string) => expect.element(button(name)).toHaveAttribute('aria-pressed', 'true');
  // With an audio device alone there is nothing to choose between, so the server is shown as the
  // source.
  await isPressed('Server');
  await isDisabled('Cloud');

  setItems([microphone, find(1)]);
  await button('Cloud').click();
  await isPressed('Cloud');
  // A second tap on the pressed button must not undo the choice.
  await button('Cloud').click();
  expect(PanelStore.getPreferredSource()).toBe('cloud');
  expect((await search()).archiveTarget).toEqual(target);

  // The copies of a recorder without a log-in of its own aren't searched.
  server.loginRequired = false;
  setItems([find(2)]);
  await isPressed('Server');
  await isDisabled('Cloud');
  // The preference outlasts a selection that can't follow it: the buttons show what applies now,
  // the store what was wished for.
  expect(PanelStore.getPreferredSource()).toBe('cloud');
});

test.each<{ way: PageType[] }>([{ way: ['search'] }, { way: ['search', 'listSearch'] }])(
  'above $way an arrow leads back in place of the menu, until that search has ended',
  async ({ way }) => {
    // The pages are visited first so that the set-up page opens above a search that goes on.
    for (const id of way) ApplicationActions.changePage(id);
    openSetUpPage();
    open();
    await expect.element(button('Back')).toBeVisible();
    SearchActions.clearSearch();
    await expect.element(button('Menu')).toBeVisible();
    // This looks once and doesn't wait, so it comes after the menu button has appeared in the
    // arrow's place.
    expect(button('Back').elements()).toEqual([]);
  },
);

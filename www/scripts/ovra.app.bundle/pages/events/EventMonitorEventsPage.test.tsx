/*
 * Runs the events page in a browser and checks what the cards offer, what a replay searches, where
 * the focus goes and when an event counts as read. Each test starts with receive, which connects a
 * recorder, stores a paused profile, adds its events and renders the page. The tests then press
 * buttons or call actions, and compare titles, stores or the payload of the next search.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import { seeLive } from '../../../../../test/browser/seeLive';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import SearchActions from '../../actions/SearchActions';
import UiStateActions from '../../actions/UiStateActions';
import ViewActions from '../../actions/ViewActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import { stateContainer } from '../../stores/container';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import { Camera } from '../../types/Camera';
import { Permission, type PermissionFlag } from '../../types/Permission';
import { resetAllData } from '../../utils/storage/container';
import { EventMonitorEventsPage } from './EventMonitorEventsPage';
import { replayEvent } from './replayEvent';

const { None, View, Video, DigitalPreset, Tour, Audio, Sound, Log } = KZWEB2.EventMonitorLinkTargetTypes;
const { live, search } = Permission;
/**
 * The search window, the gaps and the clock texts below are all reckoned from this moment.
 */
const time = new Date('2026-03-04T05:06:07Z');

beforeEach(() => {
  ApplicationActions.resetAllData();
  stateContainer.dispatch(resetAllData()); // the filter text
});

/**
 * An empty link stands for motion that leads to a video, raised by the camera whose number is the
 * place of the link.
 */
type Link = { type?: number; value?: string; from?: number; message?: string };

/** A profile that stands still and has received an event of each link, from the cameras 0, 1 and so on unless told. */
async function receive(links: readonly Link[], flags: readonly PermissionFlag[] = [search.base]) {
  // The live permissions are always given. Only the right to search depends on the flags, and an
  // empty array takes it away.
  const { server, camera } = connectRecorder(live.base, live.cameras, live.eventMonitor, ...flags);
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true);
  profile.events = links.map(({ type = Video, value = '', message = '' }, index) => {
    const link = new KZWEB2.EventMonitorLink(server.service, profile, `${index}`);
    const source = KZWEB2.EventMonitorLinkSourceTypes.VideoMotion;
    link.source = new KZWEB2.EventMonitorLinkSource(server.sessionId, index, source);
    link.target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, value, type);
    link.message = message;
    return link;
  });
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  EventMonitoringActions.setPlaying(false);
  // The links are read back from the store, so that the events refer to the ones it holds, whether
  // or not it keeps copies.
  const known = EventMonitoringStore.getActiveProfile()?.events ?? [];
  // For the links {} and { from: 4 } the events come from the cameras 0 and 4.
  const events = known.map(
    (link, index) => new KZWEB2.EventMonitorLinkEvent(link, links[index]?.from ?? index),
  );
  EventMonitoringActions.addReceivedEvents({ events, time });
  await page.viewport(390, 844);
  const { container } = render(<EventMonitorEventsPage />);
  container.style.cssText = 'position: fixed; inset: 0';
  await expect.element(page.getByRole('article').first()).toBeVisible();
  return { server, camera, events };
}

/**
 * The card that stands in for an empty list has a title too, so no events read as "No Available
 * Events" and not as an empty array.
 */
const getTitles = () => [...document.querySelectorAll('article h2')].map(({ textContent }) => textContent);
const getButtons = () =>
  [...document.querySelectorAll('article button')].map(({ textContent }) => textContent);
/**
 * Compared with titles below, so the focus has to be on an element that holds the title alone, not
 * on the whole card.
 */
const getFocused = () => document.activeElement?.textContent;
/**
 * Without "exact", a name would also match as part of a longer one and in other capitals.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;

// Tour is not among the replayed targets, so it offers just "Live". The last case has a target
// that could be replayed, but lacks the right to search.
test.each([
  { target: 'View', type: View, buttons: 'Replay Live Clear' },
  { target: 'Video', type: Video, buttons: 'Replay Live Clear' },
  { target: 'DigitalPreset', type: DigitalPreset, buttons: 'Replay Live Clear' },
  { target: 'Audio', type: Audio, buttons: 'Replay Live Clear' },
  { target: 'Tour', type: Tour, buttons: 'Live Clear' },
  { target: 'Sound', type: Sound, buttons: 'Play Sound Clear' },
  { target: 'Log', type: Log, buttons: 'Mark as read Clear' },
  { target: 'None', type: None, buttons: 'Clear' },
  { target: 'Video', type: Video, flags: [], buttons: 'Live Clear' },
])('the card of an event that leads to $target offers $buttons', async ({ type, flags, buttons }) => {
  // Cases without flags pass undefined, for which the default of receive grants the search. The
  // empty array of the last case does not.
  await receive([{ type }], flags);
  expect(getButtons().join(' ')).toBe(buttons);
});

test('what was recorded around an event is searched, each camera of its view once and in the time of this device', async () => {
  const { server } = await receive([{ type: View, value: 'Gates' }]);
  // No view "Gates" is known yet, so there is no camera to search. The user is told and stays on
  // the page, but the event counts as read.
  await button('Replay').click();
  expect(ApplicationStore.getActiveSnackbar()?.message).toBe('The recordings of this event cannot be found.');
  expect(getPage()).not.toBe(PageTypes.search);
  expect(EventMonitoringStore.getReceivedEvents()[0]?.acknowledged).toBe(true);

  // Camera 3 fills two slots. Of 3, 2, 3 the search should get 3 and 2, in the order of their
  // first slots.
  const items = [3, 2, 3].map((id, slot) => new KZWEB2.ViewSlotItem(id, server, KZWEB2.Camera, slot));
  ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Gates', new KZWEB2.ViewFolder(), items)], []);
  // Waits from before the click, so that the search can't be missed.
  const searched = nextAction(SearchActions.getSearch);
  await button('Replay').click();
  // The window reaches 30 seconds to either side of 05:06:07.
  expect(await searched).toMatchObject({
    payload: {
      items: [{ name: 'Camera 3' }, { name: 'Camera 2' }],
      start: new Date('2026-03-04T05:05:37Z'),
      end: new Date('2026-03-04T05:06:37Z'),
    },
  });
  expect(getPage()).toBe(PageTypes.search);
});

test('who has lost the right to search since hears that, and not that nothing was recorded', async () => {
  const { events } = await receive([{ type: Video }], []);
  // Called directly, because the card has no "Replay" button without the right. This is how it
  // goes when the right is lost after the button was drawn.
  for (const event of events) await replayEvent({ event, from: time, time });
  expect(ApplicationStore.getActiveSnackbar()?.message).toBe('No permission to search.');
});

test('of a preset without a camera, what the camera has recorded is searched that has raised the event', async () => {
  // The link names no camera, so the source of the event, camera 2, is all there is to go by.
  await receive([{ type: DigitalPreset, from: 2 }]);
  const searched = nextAction(SearchActions.getSearch);
  await button('Replay').click();
  expect(await searched).toMatchObject({ payload: { items: [{ name: 'Camera 2' }] } });
});

test('"Live" shows that very event, which counts as read only once it has been seen there', async () => {
  const { events, camera } = await receive([{}, {}]);
  // A camera in focus would be in the way of the event. It has to be gone after the tap.
  PanelActions.setFocusCamera({ groupId: 'live', slot: 0, camera: camera(0) });
  // In this selection a card leaves as soon as its event is read, so the titles tell when that
  // happens.
  UiStateActions.setListSelection({ id: 'event-monitor-events', selected: 'unread' });
  await button('Live').last().click();
  // Compares the object itself, as it is the second of two events that differ in little but their
  // camera.
  expect(EventMonitoringStore.getActiveEvent('picture')).toBe(events[1]);
  expect([getPage(), PanelStore.getFocusCamera('live')]).toEqual([PageTypes.live, undefined]);
  // Both are still unread: a video has something to show, so the tap alone doesn't acknowledge it.
  expect(getTitles()).toEqual(['Motion - Camera 0', 'Motion - Camera 1']);
  EventMonitoringActions.readEvents(events.slice(1));
  await expect.poll(getTitles).toEqual(['Motion - Camera 0']);
});

test('an event has the time of its recorder’s clock, and after a dead spot both of its limits', async () => {
  const { server, events } = await receive([{}]);
  seeLive(new Camera(CameraStore.getSourceCameras(server)[0]), 300_500);
  const from = new Date(time.getTime() - 40_000);
  // Makes a new object from the same link and source. Card keys belong to objects, so the very
  // same event given twice would share one key.
  const copy = ({ eventLink, sourceId }: KZWEB2.EventMonitorLinkEvent) =>
    new KZWEB2.EventMonitorLinkEvent(eventLink, sourceId);
  EventMonitoringActions.addReceivedEvents({ events: events.map(copy), from, time });
  // The 300,500 ms above move the times on by five minutes: 05:06:07 reads :11:07, and the limit
  // 40 seconds earlier reads :10:27. The hour is left open because it depends on the time zone.
  const [first, second] = [/\/2026 \d+:11:07 [AP]M$/, /\/2026 \d+:10:27 [AP]M – \d+:11:07 [AP]M$/];
  await expect.element(page.getByText(first)).toBeVisible();
  await expect.element(page.getByText(second)).toBeVisible();
});

test('the focus goes on to the next card, whether the user clears one or its time is over', async () => {
  const { events } = await receive([{}, {}, {}, {}]);
  // The second card is that of camera 1, so the focus should move to camera 2.
  button('Clear').nth(1).element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.poll(getFocused).toBe('Motion - Camera 2');
  // flushSync has React draw before the next line, so the focus can be read at once, without
  // polling.
  flushSync(() => EventMonitoringActions.deleteReceivedEvent(events[2] as KZWEB2.EventMonitorLinkEvent));
  expect(getFocused()).toBe('Motion - Camera 3');
  flushSync(() => EventMonitoringActions.deleteReceivedEvent(events[3] as KZWEB2.EventMonitorLinkEvent));
  // No card follows camera 3, so the focus goes back to the one that is left.
  expect(getFocused()).toBe('Motion - Camera 0');
  await button('Dismiss All').click();
  expect(getTitles()).toEqual(['No Available Events']);
});

test('a list without events tells that some may be missing, and from when to when', async () => {
  await receive([{}]);
  await button('Clear').click();
  const at = (minutes: number) => new Date(time.getTime() + minutes * 60_000);
  // Two gaps, the later one first: minutes 20 to 30 and 0 to 10. One note covers both, from :06:07
  // to :36:07.
  EventMonitoringActions.noteGap({ from: at(20), until: at(30) });
  EventMonitoringActions.noteGap({ from: at(0), until: at(10) });
  const note = page.getByText(/^Events between .+:06:07 .+ and .+:36:07 .+ may be missing\.$/);
  await expect.element(note).toBeVisible();
  // The list is empty by now, so the action gets no events and must clear the note all the same.
  await button('Dismiss All').click();
  await expect.element(note).not.toBeInTheDocument();
});

test('a message is there to its last word, and one of a megabyte draws as fast as any', async () => {
  const instructions = `Call the guard. ${'If nobody answers, call the next one. '.repeat(40)}Lock the gate.`;
  // The first message has 1,550 characters and is drawn whole. The second has a million, of which
  // the card draws 10,000.
  await receive([{ message: instructions }, { message: 'open '.repeat(200_000) }]);
  const [message, endless] = ['Call the guard.', 'open open'].map((text) => page.getByText(text).element());
  expect(message?.textContent).toBe(instructions);
  // Equal heights mean that no line is cut off or has to be scrolled to.
  expect(message?.scrollHeight).toBe(message?.clientHeight);
  expect(endless?.textContent?.length).toBeLessThan(20_000);
});

test('a filter finds whatever a card says, and a source without a name comes last in either order', async () => {
  // Camera 99 is unknown, so its title is just "Motion". The event of camera 2 leads to camera 4.
  await receive([{ from: 99 }, { from: 2, value: '4' }, { from: 1 }, { from: 4 }]);
  const [first, second, fourth] = ['Motion - Camera 1', 'Motion - Camera 2', 'Motion - Camera 4'];
  await button('Sort').click();
  // The first tap sorts upwards and the second downwards, but the title without a camera stays
  // last.
  await expect.poll(getTitles).toEqual([first, second, fourth, 'Motion']);
  await button('Sort').click();
  await expect.poll(getTitles).toEqual([fourth, second, first, 'Motion']);
  await userEvent.fill(page.getByLabelText('Filter', { exact: true }), 'CAMERA 4 PRIORITY');
  // Camera 2 is found through the target that its card mentions. The descending order remains.
  await expect.poll(getTitles).toEqual([fourth, second]);
  await expect.element(page.getByText('Displaying 2 of 4 events.')).toBeVisible();
});

test('"Dismiss All" leaves what a filter hides, and the note of missing events with it', async () => {
  await receive([{ from: 1 }, { from: 2 }, { from: 1 }]);
  // A gap without any length is enough to raise the note.
  EventMonitoringActions.noteGap({ from: time, until: time });
  const filter = page.getByLabelText('Filter', { exact: true });
  await userEvent.fill(filter, 'camera 1');
  await expect.poll(getTitles).toEqual(['Motion - Camera 1', 'Motion - Camera 1']);
  // The page passes on just the two events it shows, so that of camera 2 stays in the store.
  await button('Dismiss All').click();
  await expect.poll(getTitles).toEqual(['No Available Events']);
  await userEvent.fill(filter, '');
  await expect.poll(getTitles).toEqual(['Motion - Camera 2']);
  const note = page.getByText(/ may be missing\.$/);
  // The first "Dismiss All" left an event behind, and the note with it. The second one leaves
  // nothing, so the note goes too.
  await expect.element(note).toBeVisible();
  await button('Dismiss All').click();
  await expect.element(note).not.toBeInTheDocument();
});

/*
 * Tests the bar of event monitoring through the application's own actions and stores. A helper
 * sets up a recorder with an active profile and returns a function that delivers one event for a
 * given camera. The tests follow the focus when the bar ends, the texts that are added for a
 * screen reader, and the way to unread events once the recorder is disabled. The stores outlive a
 * test, so each one begins by resetting all data.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectRecorder } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import ServerActions from '../actions/ServerActions';
import { PageTypes } from '../libs/PageTypes';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import ApplicationStore from '../stores/ApplicationStore';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { EventMonitorBar } from './EventMonitorBar';

/** A profile with a list of events runs, and motion at any camera of its recorder is one. */
function runProfile() {
  const { server } = connectRecorder();
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true);
  const link = new KZWEB2.EventMonitorLink(server.service, profile, 'log');
  const { EventMonitorLinkSourceTypes: sources, EventMonitorLinkTargetTypes: targets } = KZWEB2;
  link.source = new KZWEB2.EventMonitorLinkSource(server.sessionId, 0, sources.VideoMotion);
  link.target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, '', targets.Log);
  // Link and profile refer to each other. The link takes the profile when it is made, so the
  // profile gets its events only afterwards.
  profile.events = [link];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  const receive = (camera: number) => {
    // Prefers the link that the store holds, which needn't be the object made above, and falls
    // back to that one when there is no active profile or its list is empty.
    const [known = link] = EventMonitoringStore.getActiveProfile()?.events ?? [];
    const event = new KZWEB2.EventMonitorLinkEvent(known, camera);
    EventMonitoringActions.addReceivedEvents({ events: [event], time: new Date() });
  };
  return { server, receive };
}

test('the focus goes back to the page when the bar ends by key', async () => {
  ApplicationActions.resetAllData();
  render(
    <>
      <button type="button">Gate</button>
      <EventMonitorBar id={PanelGroupTypes.live} />
    </>,
  );
  const gate = page.getByRole('button', { name: 'Gate' });
  // The focus has to be here before the bar appears, as this is the place it must come back to.
  gate.element().focus();
  // A name is enough for the bar to show; no recorder has to know this profile.
  EventMonitoringActions.setActiveProfile(Object.assign(new KZWEB2.EventMonitorProfile(), { name: 'Night' }));
  const end = page.getByRole('button', { name: 'End event monitoring' });
  await expect.element(end).toBeVisible();
  end.element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(gate).toHaveFocus();
});

test('a screen reader hears of each event, also of one like the last, and of one that shows nothing', () => {
  ApplicationActions.resetAllData();
  stopClock();
  const { receive } = runProfile();
  render(<EventMonitorBar id={PanelGroupTypes.live} />);
  // Lets the time just after the opening pass before the observer starts, so that only later
  // additions are counted.
  passTime(2000);
  // The callback can stay empty: the test runs without a pause, so the records wait until
  // takeRecords fetches them.
  const changes = new MutationObserver(() => {});
  changes.observe(page.getByRole('status').element(), { childList: true, subtree: true });
  /** What has been added to the region after some events, which come one after the other. */
  const hear = (...cameras: readonly number[]) => {
    for (const camera of cameras) {
      receive(camera);
      passTime(100);
    }
    passTime(2000);
    // Taking the records also empties the queue, so each call returns only what its own events
    // have added.
    return changes.takeRecords().flatMap(({ addedNodes }) => [...addedNodes].map((node) => node.textContent));
  };

  expect(hear(0)).toEqual(['Motion - Camera 0']);
  // The same text must be added anew, since a region that doesn't change gives a screen reader
  // nothing to say.
  expect(hear(0)).toEqual(['Motion - Camera 0']);
  // Three events 100 ms apart are told as one, and the last of them wins.
  expect(hear(1, 2, 3)).toEqual(['Motion - Camera 3']);
  // With the last event gone, an earlier one is at the end of the list. It must not be read out as
  // if it were new.
  const [latest] = EventMonitoringStore.getReceivedEvents().slice(-1);
  if (latest) EventMonitoringActions.deleteReceivedEvent(latest.event);
  expect(hear()).toEqual([]);
});

test('alarms that nobody has read can be opened while no recorder lists their profile', async () => {
  ApplicationActions.resetAllData();
  const { server, receive } = runProfile();
  // The event must arrive before the recorder is disabled: without a listed profile, it is the
  // non-empty list that keeps the Events button in the bar.
  receive(0);
  ServerActions.disableServer(server);
  render(<EventMonitorBar id={PanelGroupTypes.live} />);
  await expect.element(page.getByRole('status')).toHaveTextContent('Events are not being received.');
  await page.getByRole('button', { name: 'Events' }).click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.eventMonitoringEvents);
});

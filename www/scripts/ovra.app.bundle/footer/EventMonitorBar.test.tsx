import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectRecorder } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import EventMonitoringStore from '../stores/EventMonitoringStore';
import { EventMonitorBar } from './EventMonitorBar';

test('the focus goes back to the page when the bar ends by key', async () => {
  ApplicationActions.resetAllData();
  render(
    <>
      <button type="button">Gate</button>
      <EventMonitorBar id={PanelGroupTypes.live} />
    </>,
  );
  const gate = page.getByRole('button', { name: 'Gate' });
  gate.element().focus();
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
  const { server } = connectRecorder();
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true);
  const link = new KZWEB2.EventMonitorLink(server.service, profile, 'log');
  const { EventMonitorLinkSourceTypes: sources, EventMonitorLinkTargetTypes: targets } = KZWEB2;
  link.source = new KZWEB2.EventMonitorLinkSource(server.sessionId, 0, sources.VideoMotion);
  link.target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, '', targets.Log);
  profile.events = [link];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  render(<EventMonitorBar id={PanelGroupTypes.live} />);
  passTime(2000);
  const changes = new MutationObserver(() => {});
  changes.observe(page.getByRole('status').element(), { childList: true, subtree: true });
  /** What has been added to the region after some events, which come one after the other. */
  const hear = (...cameras: readonly number[]) => {
    for (const camera of cameras) {
      const [known = link] = EventMonitoringStore.getActiveProfile()?.events ?? [];
      const event = new KZWEB2.EventMonitorLinkEvent(known, camera);
      EventMonitoringActions.addReceivedEvents({ events: [event], time: new Date() });
      passTime(100);
    }
    passTime(2000);
    return changes.takeRecords().flatMap(({ addedNodes }) => [...addedNodes].map((node) => node.textContent));
  };

  expect(hear(0)).toEqual(['Motion - Camera 0']);
  expect(hear(0)).toEqual(['Motion - Camera 0']);
  expect(hear(1, 2, 3)).toEqual(['Motion - Camera 3']);
  const [latest] = EventMonitoringStore.getReceivedEvents().slice(-1);
  if (latest) EventMonitoringActions.deleteReceivedEvent(latest.event);
  expect(hear()).toEqual([]);
});

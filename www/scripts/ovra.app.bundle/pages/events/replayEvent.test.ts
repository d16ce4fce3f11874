import { expect, onTestFinished, test, vi } from 'vitest';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { seeLive } from '../../../../../test/browser/seeLive';
import * as KZWEB2 from '../../../api-v2';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import SearchActions from '../../actions/SearchActions';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { askForNeeds } from '../../utils/askForNeeds';
import { replayEvent } from './replayEvent';

test('the recordings are found of an event whose view was made since', async () => {
  const { demo } = await connectSite();
  onTestFinished(askForNeeds());
  vi.advanceTimersByTime(5000);
  await demo.addItem(1, 'views', 'Tuesday');
  const { View } = KZWEB2.EventMonitorLinkTargetTypes;
  const target = new KZWEB2.EventMonitorLinkTarget('', 'Tuesday', View, '', ['Site']);
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink(null, null, '', null, target));
  const searched = nextAction(SearchActions.getSearch);
  void replayEvent({ event, from: new Date(), time: new Date() });
  const items = ['Front door', 'Back door', 'Lobby mic'].map((name) => ({ name }));
  expect(await searched).toMatchObject({ payload: { items } });
});

test.each([
  {
    what: 'a recorder is silent',
    answer: { fault: 'silence' },
    told: 'What an event was to show is out of reach.',
  },
  { what: 'none lists it', answer: {}, told: 'The recordings of this event cannot be found.' },
] as const)('where $what, there is no replay of a view, and the user hears why', async ({ answer, told }) => {
  const { demo } = await connectSite();
  onTestFinished(askForNeeds());
  vi.advanceTimersByTime(5000);
  if ('fault' in answer) await demo.answer(KZWEB2.urls.getViewList, answer);
  const { View } = KZWEB2.EventMonitorLinkTargetTypes;
  const target = new KZWEB2.EventMonitorLinkTarget('', 'Never', View, '', ['Site']);
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink(null, null, '', null, target));
  void replayEvent({ event, from: new Date(), time: new Date() });
  const getMessage = () => {
    vi.advanceTimersByTime(500);
    return ApplicationStore.getActiveSnackbar()?.message;
  };
  await expect.poll(getMessage).toBe(told);
});

test('an alarm is replayed by the clock that its recorder had then, also where only its own picture has told that, and its notification finds it', async () => {
  const lead = 5 * 60_000;
  const { server, camera } = connectRecorder();
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true, true);
  const { EventMonitorLinkSourceTypes: sources, EventMonitorLinkTargetTypes: targets } = KZWEB2;
  const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '1', sources.VideoMotion);
  const target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, '2', targets.Video);
  const link = new KZWEB2.EventMonitorLink(server.service, profile, 'gate', source, target);
  profile.events = [link];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  const time = new Date();
  const event = new KZWEB2.EventMonitorLinkEvent(link, '1');
  EventMonitoringActions.addReceivedEvents({ events: [event], time });

  seeLive(camera(2), lead);
  const told = new Date(time.getTime() + lead);
  EventMonitoringActions.openEvent({ event: new KZWEB2.EventMonitorLinkEvent(link, '1'), time: told });
  seeLive(camera(2), 2 * lead); // somebody sets the clock, but not what was recorded
  const received = EventMonitoringStore.getReceivedEvents();
  expect(received).toHaveLength(1);

  const searched = nextAction(SearchActions.getSearch);
  for (const each of received) void replayEvent(each);
  const { start, end } = Object((await searched).payload);
  expect((Number(start) + Number(end)) / 2 - time.getTime()).toBeCloseTo(lead, -2);
});

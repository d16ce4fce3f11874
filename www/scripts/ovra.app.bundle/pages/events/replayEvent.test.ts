/*
 * Checks what `replayEvent` searches for, around which time, and what the user is told when there
 * is nothing to search. The first two tests work with a connected demo site, the later ones fill
 * the stores directly through actions. A replay is started without awaiting it, and its outcome is
 * read from the next `getSearch` action or from the snackbar. The listener for that action has to
 * be there before the replay starts, or the action could be missed.
 */
import { range } from 'es-toolkit';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../../test/browser/nextAction';
import { seeLive } from '../../../../../test/browser/seeLive';
import * as KZWEB2 from '../../../api-v2';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import SearchActions from '../../actions/SearchActions';
import ServerActions from '../../actions/ServerActions';
import ViewActions from '../../actions/ViewActions';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { askForNeeds } from '../../utils/askForNeeds';
import { replayEvent } from './replayEvent';

test('the recordings are found of an event whose view was made since', async () => {
  const { demo } = await connectSite();
  // `askForNeeds` returns what ends it, and `onTestFinished` runs that even when an expectation
  // fails, so nothing goes on into the next test.
  onTestFinished(askForNeeds());
  vi.advanceTimersByTime(5000);
  // Added only after the site is connected, so what was listed on connecting can't contain this
  // view. The link names it by its title alone.
  await demo.addItem(1, 'views', 'Tuesday');
  const { View } = KZWEB2.EventMonitorLinkTargetTypes;
  const target = new KZWEB2.EventMonitorLinkTarget('', 'Tuesday', View, '', ['Site']);
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink(null, null, '', null, target));
  const searched = nextAction(SearchActions.getSearch);
  void replayEvent({ event, from: new Date(), time: new Date() });
  // `toMatchObject` ignores the other fields of an item, but the array must have the same length
  // and order.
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
  // Only the first case has a fault. In the second, the recorder answers as usual, but has no view
  // with the name that the link asks for.
  if ('fault' in answer) await demo.answer(KZWEB2.urls.getViewList, answer);
  const { View } = KZWEB2.EventMonitorLinkTargetTypes;
  const target = new KZWEB2.EventMonitorLinkTarget('', 'Never', View, '', ['Site']);
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink(null, null, '', null, target));
  void replayEvent({ event, from: new Date(), time: new Date() });
  const getMessage = () => {
    // `replayEvent` waits up to 5000 ms for its target. Each poll moves the fake clock by 500 ms,
    // so ten polls get past that without waiting in real time.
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
  // Link and profile refer to each other, so the profile can get its events only after both exist.
  profile.events = [link];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  const time = new Date();
  const event = new KZWEB2.EventMonitorLinkEvent(link, '1');
  EventMonitoringActions.addReceivedEvents({ events: [event], time });

  seeLive(camera(2), lead);
  // The same moment as `time`, by a clock that is 300,000 ms ahead. Opening the event with it must
  // find the one already received; if the times were compared as they are, a second one would be
  // added and the length below would be 2.
  const told = new Date(time.getTime() + lead);
  EventMonitoringActions.openEvent({ event: new KZWEB2.EventMonitorLinkEvent(link, '1'), time: told });
  seeLive(camera(2), 2 * lead); // somebody sets the clock, but not what was recorded
  const received = EventMonitoringStore.getReceivedEvents();
  expect(received).toHaveLength(1);

  const searched = nextAction(SearchActions.getSearch);
  for (const each of received) void replayEvent(each);
  const { start, end } = Object((await searched).payload);
  // The middle of the searched span is where the event is looked for. With a precision of -2 it
  // may be off by less than 50 ms, so neither a missing shift (0) nor the later lead (600,000)
  // would pass for 300,000.
  expect((Number(start) + Number(end)) / 2 - time.getTime()).toBeCloseTo(lead, -2);
});

describe('of a view that one search can’t hold, the camera is searched that has raised the event', () => {
  const { EventMonitorLinkSourceTypes: sources, EventMonitorLinkTargetTypes: targets } = KZWEB2;
  // What is searched when no camera is moved to the front: the first sixteen of the view.
  const first = range(16).map((id) => `Gate ${id}`);

  // A raiser among the first sixteen changes nothing. Gate 18 would be left out, so it comes first
  // and 15 others follow. With Yard 1 in front, the search holds the three cameras that the view
  // has of that recorder, and none of the gate's. Yard 5 isn't in the view, so the order stays.
  test.each([
    { where: 'among the others', raisedOn: 'Gate', id: 3, searched: first },
    { where: 'behind them', raisedOn: 'Gate', id: 18, searched: ['Gate 18', ...first.slice(0, 15)] },
    { where: 'on another recorder', raisedOn: 'Yard', id: 1, searched: ['Yard 1', 'Yard 0', 'Yard 2'] },
    {
      where: 'on one that two web services list',
      raisedOn: 'Twin',
      id: 1,
      searched: ['Yard 1', 'Yard 0', 'Yard 2'],
    },
    { where: 'outside the view', raisedOn: 'Yard', id: 5, searched: first },
  ])('$where', async ({ raisedOn, id, searched }) => {
    const { server: gate } = connectRecorder();
    const { server: yard } = listRecorder(gate.service, '2');
    const { server: twin } = listRecorder(addService('http://other.example'));
    // The shared serial number is what tells that both entries are one recorder, so an event
    // raised on Twin 1 has to lead to Yard 1 in the view.
    for (const server of [yard, twin])
      server.detailInfo = Object.assign(new KZWEB2.ServerDetailInfo(), { serialNo: 'G-2' });
    const list = (server: KZWEB2.Server, name: string, count: number) =>
      ServerActions.fetchCamerasSuccess(
        server,
        range(count).map((camera) => new KZWEB2.Camera(server, camera, 0, `${name} ${camera}`)),
      );
    // The yard lists six cameras while the view below takes only three of them, which leaves Yard
    // 5 known but outside the view.
    list(gate, 'Gate', 20);
    list(yard, 'Yard', 6);
    list(twin, 'Twin', 6);
    const items = [
      ...range(20).map((camera) => [gate, camera] as const),
      ...range(3).map((camera) => [yard, camera] as const),
    ];
    const panels = items.map(
      ([server, camera], slot) => new KZWEB2.ViewSlotItem(camera, server, KZWEB2.Camera, slot),
    );
    ViewActions.fetchViewsSuccess(gate, [new KZWEB2.View('Site', null, panels, 25)], []);

    const server = { Gate: gate, Yard: yard, Twin: twin }[raisedOn] ?? gate;
    // The source has the id 0 in all cases. Which camera has raised the event is told by the id
    // given to the event itself, further down.
    const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '0', sources.VideoMotion);
    const target = new KZWEB2.EventMonitorLinkTarget('', 'Site', targets.View);
    const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night');
    const link = new KZWEB2.EventMonitorLink(server.service, profile, 'motion', source, target);
    profile.events = [link];
    EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
    const search = nextAction(SearchActions.getSearch);
    void replayEvent({
      event: new KZWEB2.EventMonitorLinkEvent(link, `${id}`),
      from: new Date(),
      time: new Date(),
    });
    expect(Object((await search).payload).items.map(({ name }: { name: string }) => name)).toEqual(searched);
  });
});

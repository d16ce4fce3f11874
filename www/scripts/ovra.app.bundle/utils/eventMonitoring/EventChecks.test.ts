/*
 * Runs the event checks against two kinds of site and looks at what the stores then hold: received
 * events, the gap and whether events are coming. `watch` connects to a demo that answers real
 * requests, while `watchQuietly` replaces `checkEventLinks` and moves the timers by hand, so that
 * the seconds each check looks back can be foretold. In both, a profile is made active before
 * `EventChecks` is constructed, since the constructor already sends the first check. What has been
 * told is kept by the module and not by the instance, so each test stops its checks at the end,
 * and new ones begin anew.
 */
import { steadyNow } from '@brinmoor/chain';
import { giveUpAll } from '@brinmoor/chain/sendInTurn';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { RecorderName } from '../../../../../demo/steering';
import { addService } from '../../../../../test/browser/addService';
import { calmDown, connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import { sleepThrough } from '../../../../../test/browser/sleepThrough';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import {
  EventMonitorLink,
  EventMonitorLinkEvent,
  EventMonitorLinkSource,
  EventMonitorLinkSourceTypes,
  EventMonitorProfile,
  ResponseStatus,
  type Server,
} from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import ServerActions from '../../actions/ServerActions';
import { findTargetCamera } from '../../stores/aggregators/eventLinks';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import ServerStore from '../../stores/ServerStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { askForNeeds } from '../askForNeeds';
import { EventChecks } from './EventChecks';

/** The link of the profile "Night Watch" that motion at the main gate triggers. */
const GATE = '4b9d2f7e-18a6-4c53-9e0b-7d3c5a81f6e4';
const DEPOT = 2;
/**
 * The second recorder of a site that is set up with the depot twice. It has the same link GUIDs as
 * the first, so only this number tells the demo where to trigger one.
 */
const SECOND_DEPOT = 102;

/** Two of the profile "Day Watch": one begins and ends at the depot, the other one leads from the warehouse to the campus. */
const SIREN = '7ad35e06-928b-4c1f-b4e0-3f96c1d8a572';
const WAREHOUSE = 12;
const DELIVERY = '60d1fa8c-27be-4593-8c4e-f5a9037be216';

/**
 * Where the checks of "Night Watch" arrive, with the space encoded as in the request. Tests with
 * another profile can't count their checks by this path.
 */
const path = `${urls.eventMonitoring}/Night%20Watch`;

async function watch(recorders: readonly RecorderName[] = ['depot'], name = 'Night Watch') {
  const site = await connectSite({ recorders }, { useCredentials: false });
  // The tests compare the received IDs exactly, so nothing may happen but what they trigger.
  await site.demo.setNaturalEvents(false);
  const profile = EventMonitoringStore.getProfile(name);
  if (!profile) throw new Error('The depot has profiles of both names.');
  EventMonitoringActions.setActiveProfile(profile);
  // Timers are hurried, while the demo tells what has happened in so many true seconds.
  const clocks = [vi.spyOn(performance, 'now'), vi.spyOn(Date, 'now')];
  for (const clock of clocks) clock.mockImplementation(() => vi.getRealSystemTime());
  const checks = new EventChecks();
  onTestFinished(() => {
    // Otherwise its timer and its listeners would go on in the next test and send checks there.
    checks.stop();
    for (const clock of clocks) clock.mockRestore();
  });
  return site;
}

/**
 * The source ID is what a test hands to `triggerLink` as the last argument, so this list shows
 * which events have arrived, and in which order.
 */
const getReceived = () => EventMonitoringStore.getReceivedEvents().map(({ event }) => event.sourceId);

/**
 * The seconds that each check has looked back, as text from its query, with the oldest check
 * first.
 */
const getDurations = async (demo: Awaited<ReturnType<typeof watch>>['demo']) =>
  (await demo.requests(path)).map(({ query }) => new URLSearchParams(query).get('duration'));

/** Lets one check after another begin. While one is under way, the next is left out. */
const checkUntil = <Value>(look: () => Value) =>
  expect.poll(async () => {
    // Enough for one beat of the checks. The demo answers in true time, so several looks may pass
    // before an answer is there.
    await vi.advanceTimersByTimeAsync(1000);
    return look();
  });

test('every event is received once, also when answers are lost or come late', async () => {
  const { demo } = await watch();
  const countChecks = async () => (await demo.requests(path)).length;
  // The present count is read before the polling starts, so at least one further check has to
  // arrive.
  const checkAgain = async () => checkUntil(countChecks).toBeGreaterThan(await countChecks());
  // The profile has only just become active, so the limit is the time since then plus one second:
  // 0 + 1.
  await expect.poll(() => getDurations(demo)).toEqual(['1']);
  await demo.triggerLink(DEPOT, GATE, '1');
  await checkUntil(getReceived).toEqual(['1']);

  // A check without an answer leaves the time until which the recorder has told where it was.
  // Later checks therefore reach back over event 2.
  await demo.answer(path, { fault: 'cut' });
  await demo.triggerLink(DEPOT, GATE, '2');
  await checkAgain();
  await demo.release(path);
  await demo.seizeOne(path); // answered before the next event, and heard after it
  await checkAgain();
  await demo.triggerLink(DEPOT, GATE, '3');
  await demo.release(path);
  await checkUntil(getReceived).toEqual(['1', '2', '3']);
  // Checks overlap by the time they may take on their way, so an event is told several times. One
  // more check shows that the repetition isn't added.
  await checkAgain();
  expect(getReceived()).toHaveLength(3);
});

test('what triggers a link that somebody has only just made is received with it', async () => {
  const { demo } = await watch();
  onTestFinished(askForNeeds());
  const source = { id: '', type: EventMonitorLinkSourceTypes.VideoMotion, extra: '', any: true };
  const made = { priority: 1, confirm: false, timeout: 0, message: '', source, target: null };
  await demo.changeItem(DEPOT, 'profiles', 'Night Watch', {
    events: [GATE, 'made'].map((guid) => ({ ...made, guid })),
  });
  // The application has listed the profile without this link, so the answer names a GUID it
  // doesn't know. The check notes until when all had been told before, and asks again from there
  // once the profile is listed anew.
  await demo.triggerLink(DEPOT, 'made', '1');
  await checkUntil(getReceived).toEqual(['1']);
});

/** A profile of two recorders, of which one is connected. Each check is answered at once, unless the site is slow. */
function watchQuietly() {
  forgetRun();
  stopTimers();
  const { server: first } = connectRecorder();
  // It belongs to the same web service, so one check covers both recorders as soon as this one is
  // connected, and reaches back as far as the one that needs more.
  const { server: late } = listRecorder(first.service, '2');
  const report = (server: Server) => {
    const profile = new EventMonitorProfile(server.service, 'Night', 0, '', true);
    const source = new EventMonitorLinkSource(server.sessionId, '5', EventMonitorLinkSourceTypes.VideoMotion);
    // The GUID differs for each recorder. Were it the same, an answer with events would be
    // unclear, and each recorder would be asked by itself, which would add to `durations`.
    profile.events = [new EventMonitorLink(server.service, profile, `link of ${server.id}`, source)];
    EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
    return profile;
  };
  const durations: number[] = [];
  const site = { delay: 0, motion: [] as number[] };
  const asked = vi.spyOn(EventMonitorProfile.prototype, 'checkEventLinks');
  asked.mockImplementation((callback, duration = 1, timeout = 0) => {
    durations.push(duration);
    // Like a web service, it tells everything that lies within the duration, whether or not an
    // earlier answer has told it.
    const told = site.motion.filter((time) => time >= steadyNow() - duration * 1000);
    // All motion has the same link and source ID, so two occurrences can be told apart by their
    // times alone. The profile is declared further down, which works because nothing asks before
    // the first `EventChecks` is made.
    const events = told.map(() => new EventMonitorLinkEvent(profile.events[0], '5', ''));
    // An answer that would take as long as the timeout or longer becomes a failure at the timeout.
    // With an infinite delay, each check fails that way.
    const isInTime = site.delay < timeout;
    const answer = () => callback(new ResponseStatus(isInTime), isInTime ? events : undefined);
    if (site.delay === 0) answer();
    else setTimeout(answer, Math.min(site.delay, timeout));
  });
  const profile = report(first);
  EventMonitoringActions.setActiveProfile(profile);
  let checks = new EventChecks();
  onTestFinished(() => {
    checks.stop();
    asked.mockRestore();
    giveUpAll(first.service.url(), first.sessionId); // or it would count as silent in the next test
  });
  /** Ends the application, and starts it after a while. */
  const restartAfter = (wait: () => void) => {
    // Taken while the checks still run, as it holds until when events have been heard. The new
    // instance knows no links yet, so it clears what the module remembers and begins from this
    // stored time.
    const stored = EventMonitoringStore.toStorageData();
    checks.stop();
    wait();
    EventMonitoringActions.loadStorageData(stored);
    checks = new EventChecks();
  };
  // Goes second by second and lets answers be taken up in between. In one leap, the first check
  // would still be under way at the later beats, and these would be left out.
  const pass = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      vi.advanceTimersByTime(1000);
      await nextTurn();
    }
    return durations.at(-1);
  };
  const connect = (server: Server) => {
    ServerActions.enableServer(server);
    ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
    report(server);
  };
  return {
    first,
    late,
    site,
    durations,
    pass,
    connect,
    restartAfter,
    // The first check has to catch up, and the second shows that the next ones are back to the
    // usual six seconds.
    getDurations: async () => [await pass(1), await pass(1)],
  };
}

test('a check looks back as far as any of its recorders has something to tell', async () => {
  const { first, late, durations, pass, connect, getDurations } = watchQuietly();
  expect(durations).toEqual([1]);
  expect(await pass(20)).toBe(6); // a check may take five seconds longer on its way than the one before
  connect(late);
  // The late recorder has told nothing since the checks began 21 seconds ago. With five seconds
  // for the way that makes 26, but the limit is 21 + 1 = 22.
  expect(await getDurations()).toEqual([22, 6]); // no further than to when the checks began

  // Marks the last moment at which the session held for certain. The login further down takes the
  // recorder back to it, 11 seconds before the next check: 11 + 5 = 16.
  ServerActions.performKeepAliveSuccess(first);
  await pass(10);
  ServerActions.performLoginSuccess(first, ServerLoginTypes.none); // the session had ended, and nobody knows when
  expect(await getDurations()).toEqual([16, 6]);
});

test('what happens while checks are lost is received, also where the same has happened shortly before', async () => {
  const { site, pass } = watchQuietly();
  const move = () => site.motion.push(steadyNow());
  await pass(10);
  // Puts the motion between two beats instead of right on one.
  vi.advanceTimersByTime(200);
  move();
  await pass(6);
  expect(getReceived()).toHaveLength(1);
  site.delay = Number.POSITIVE_INFINITY;
  await pass(10);
  move();
  await pass(10);
  // A check that is already under way still runs into its timeout, which has doubled from 5 to 10
  // seconds and then stops at 15. Only after that can one be answered, hence the 20 seconds.
  site.delay = 0;
  await pass(20);
  expect(getReceived()).toHaveLength(2);
});

test('events are also received, each of them once, where every answer takes longer than a quick site may', async () => {
  const { site, pass } = watchQuietly();
  // The first slow check is given up after 5 seconds, which gives the next one 10. That is enough
  // for 8, and from then on the timeout stays at its limit of 15.
  site.delay = 8000;
  await pass(20);
  for (const count of [1, 2]) {
    site.motion.push(steadyNow());
    await pass(20);
    expect(getReceived()).toHaveLength(count);
    // An answer comes about every nine seconds, which is within the 15 after which the user would
    // be told that no events come.
    expect(EventMonitoringStore.isReceiving()).toBe(true);
  }
});

test('what happens in a short pause, while no recorder is logged in or during a restart is asked for afterwards', async () => {
  const { first, late, durations, pass, connect, restartAfter, getDurations } = watchQuietly();
  connect(late);
  await pass(10);
  // True means paused. No check is sent for 20 seconds, and the next one leaves 21 seconds after
  // the last that was answered: 21 + 5 = 26.
  ApplicationActions.setRunState(true);
  await pass(20);
  ApplicationActions.setRunState(false);
  expect(await getDurations()).toEqual([26, 6]);

  // Without this, the login below would take the first recorder back to an older confirmation, or
  // to the beginning of the checks, and the duration would be longer than 26.
  for (const server of [first, late]) ServerActions.performKeepAliveSuccess(server);
  ServerActions.performLogout(first, ServerLoginTypes.none);
  await pass(5);
  ServerActions.performLogout(late, ServerLoginTypes.none);
  await pass(15);
  connect(first);
  expect(await getDurations()).toEqual([26, 6]);

  connect(late);
  await pass(2);
  restartAfter(() => sleepThrough(20_000));
  // The new instance has checked at once. It begins where the last run had heard everything, 20
  // seconds ago, so the limit is 20 + 1, below the 25 that it would need otherwise.
  expect(durations.at(-1)).toBe(21);
  expect(EventMonitoringStore.getState().gap).toBe(undefined);
});

test('no events are missing because a link comes back that somebody has taken away', async () => {
  const { first, pass, connect } = watchQuietly();
  // Longer than web services remember. If the returning link counted as unheard since the checks
  // began, its first check would note a gap. It starts from the time until which all had been
  // heard instead.
  await pass(90);
  // The same profile without its link: the recorder is no longer awaited, and what it has told is
  // forgotten.
  EventMonitoringActions.fetchProfilesSuccess(first, [new EventMonitorProfile(first.service, 'Night')]);
  await pass(2);
  connect(first);
  await pass(2);
  expect(EventMonitoringStore.getState().gap).toBe(undefined);
});

const HOUR = 3_600_000;

test.each<{ what: string; be: (checks: ReturnType<typeof watchQuietly>) => void }>([
  { what: 'the device has slept', be: () => sleepThrough(HOUR) },
  {
    what: 'the application was away',
    be: () => {
      ApplicationActions.setRunState(true);
      sleepThrough(HOUR);
      ApplicationActions.setRunState(false);
    },
  },
  { what: 'the application has ended', be: ({ restartAfter }) => restartAfter(() => sleepThrough(HOUR)) },
])('after $what, the list says of which time nobody can tell, until the user clears it', async ({ be }) => {
  const checks = watchQuietly();
  await checks.pass(10);
  const start = Date.now();
  be(checks);
  await checks.pass(3);
  const { gap } = EventMonitoringStore.getState();
  // Counted from the last answer before the absence. With no decimal digits, `closeTo` allows for
  // almost half a minute, which covers the seconds until the next check.
  const minutes = [gap?.from, gap?.until].map((time) => (Number(time) - start) / 60_000);
  expect(minutes).toEqual([expect.closeTo(0, 0), expect.closeTo(59, 0)]); // web services remember the last one
  // The list of events to delete is empty, yet the gap goes. The following check has no hole
  // before it and so notes no new one.
  EventMonitoringActions.deleteReceivedEvents([]);
  await checks.pass(1);
  expect(EventMonitoringStore.getState().gap).toBe(undefined);
});

test('what the user has opened by notifications is not received again, also after an outage', async () => {
  const { demo } = await watch();
  await expect.poll(() => getDurations(demo)).toHaveLength(1);
  const link = EventMonitoringStore.getLink(GATE);
  if (!link) throw new Error('The profile has this link.');
  // No check succeeds until the release, so both events enter the list by `openEvent` alone. The
  // first answer afterwards tells of them again, and event 3 shows that such an answer has come.
  await demo.answer(path, { status: 500 });
  for (const id of ['1', '2']) {
    await demo.triggerLink(DEPOT, GATE, id);
    EventMonitoringActions.openEvent({ event: new EventMonitorLinkEvent(link, id, ''), time: new Date() });
    await vi.advanceTimersByTimeAsync(1000);
  }
  await demo.release(path);
  await demo.triggerLink(DEPOT, GATE, '3');
  await checkUntil(getReceived).toEqual(['1', '2', '3']);
});

test('a check names only recorders that can raise events, by their present sessions', async () => {
  const { demo, phone } = await watch();
  await expect.poll(() => getDurations(demo)).toHaveLength(1);
  // During the pause no check can use the old sessions. The first request after `forgetRequests`
  // is therefore one that was sent after the application had come back.
  phone.pause();
  await demo.endSessions();
  await demo.forgetRequests();
  phone.resume();
  await calmDown();
  await demo.triggerLink(DEPOT, GATE);
  await checkUntil(getReceived).toHaveLength(1);
  const [first] = await demo.requests(path);
  // The comparison is exact: a second recorder would add another `s`, and an ended session would
  // have another value.
  expect(first?.query).toEqual([
    ['s', ServerStore.getServers()[0]?.sessionId],
    ['duration', expect.stringMatching(/^\d+$/)], // longer where the machine has taken long
  ]);
});

test('a refused check has the sessions checked that it names, but not at each refusal', async () => {
  const { demo } = await watch();
  await expect.poll(() => getDurations(demo)).toHaveLength(1);
  await demo.answer(path, { status: 403 });
  await demo.forgetRequests();
  await checkUntil(async () => (await demo.requests(path)).length).toBeGreaterThan(3);
  const questions = (await demo.requests(urls.login)).map(({ query }) => Object.fromEntries(query));
  // Sessions are checked when the outcome changes from answered to refused. The refusals that
  // follow have the same outcome and ask nothing more.
  expect(questions[0]).toEqual({ s: ServerStore.getServers()[0]?.sessionId, action: 'verify' });
  expect(questions.length).toBeLessThan(3); // a slow machine may come to the next regular one
});

/** Lets so much time pass without an answer that the user learns of it. An answer may still be on its way at first. */
async function loseTouch() {
  const clock = vi.spyOn(Date, 'now');
  onTestFinished(() => clock.mockRestore());
  let now = Date.now();
  await checkUntil(() => {
    // One step is longer than the 15 seconds of patience. If a late answer still arrives, it
    // counts as heard at the moved time, and the next step exceeds the patience again.
    now += 16_000;
    clock.mockReturnValue(now);
    return EventMonitoringStore.isReceiving();
  }).toBe(false);
}

test('after a while without an answer the user learns that no events come, until they do', async () => {
  const { demo } = await watch();
  expect(EventMonitoringStore.isReceiving()).toBe(true);
  await demo.answer(path, { status: 500 });
  await loseTouch();
  await demo.release(path);
  await checkUntil(EventMonitoringStore.isReceiving).toBe(true);
});

test('after a pause, checks look back to when they began anew, however long they have failed', async () => {
  const { demo, phone } = await watch();
  phone.pause();
  await demo.answer(path, { status: 500 });
  phone.resume();
  await calmDown();
  await loseTouch();
  await demo.forgetRequests();
  await demo.release(path);
  await checkUntil(EventMonitoringStore.isReceiving).toBe(true);
  const [answered] = await getDurations(demo);
  // Failed checks don't move the time until which the recorder has told, and `loseTouch` has put
  // the clock forward by at least 16 seconds.
  expect(Number(answered)).toBeGreaterThan(15);
});

test.each([
  { end: 'the user switches its recorder off', act: ServerActions.disableServer },
  {
    end: 'nothing there triggers a link of the profile any more',
    act: (server: Server) => {
      EventMonitoringActions.fetchProfilesSuccess(server, [
        new EventMonitorProfile(server.service, 'Night Watch'),
      ]);
    },
  },
])('a web service that is silent is missed until $end', async ({ act }) => {
  await watch();
  const { server } = listRecorder(addService('http://silent.test/'));
  const profile = new EventMonitorProfile(server.service, 'Night Watch');
  const source = new EventMonitorLinkSource(server.sessionId, '1', EventMonitorLinkSourceTypes.VideoMotion);
  profile.events = [new EventMonitorLink(server.service, profile, 'silent', source)];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  // The depot goes on answering, but events count as coming only while every awaited recorder has
  // been heard lately, so a single silent one is enough.
  await loseTouch();
  act(server);
  await checkUntil(EventMonitoringStore.isReceiving).toBe(true);
});

test('a recorder that is logged out while others watch on is missed, also after a pause, until the user switches it off', async () => {
  const { phone } = await watch();
  const { server } = listRecorder(addService('http://locked.test/'));
  const profile = new EventMonitorProfile(server.service, 'Night Watch');
  const source = new EventMonitorLinkSource(server.sessionId, '1', EventMonitorLinkSourceTypes.VideoMotion);
  profile.events = [new EventMonitorLink(server.service, profile, 'locked', source)];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  // It can't be asked now, but its link is still assigned to it, so it stays among those that are
  // awaited.
  ServerActions.performLogout(server, ServerLoginTypes.none);
  await loseTouch();
  phone.pause();
  phone.resume();
  await checkUntil(EventMonitoringStore.isReceiving).toBe(true); // its patience begins anew
  await calmDown();
  await loseTouch();
  ServerActions.disableServer(server);
  await checkUntil(EventMonitoringStore.isReceiving).toBe(true);
});

test('events of a recorder that two web services list are received once, and go on when one of these goes away', async () => {
  const { demo } = await watch();
  const other = await startDemo({ recorders: ['depot'] });
  await other.setNaturalEvents(false);
  addService(other.url);
  await expect.poll(() => EventMonitoringStore.getLinkSources(GATE)).toHaveLength(2);
  await calmDown();
  const trigger = async (id: string) => {
    // Both demos show the same recorder, so what happens there has to be raised at each of them
    // under the same ID.
    for (const site of [demo, other]) await site.triggerLink(DEPOT, GATE, id);
  };
  await trigger('1');
  await checkUntil(getReceived).toEqual(['1']);
  // The first web service falls silent, and the link is then watched through the other one, which
  // reaches back to what the recorder has told last.
  await demo.hold('*');
  await trigger('2');
  await checkUntil(getReceived).toEqual(['1', '2']);
  await demo.release('*');
  await trigger('3');
  await checkUntil(getReceived).toEqual(['1', '2', '3']);
  const before = (await demo.requests(path)).length;
  // These are checks of the first web service again, so the links have returned to it. They
  // overlap with what the other one has told, and nothing may be added twice.
  await checkUntil(async () => (await demo.requests(path)).length).toBeGreaterThan(before + 2);
  expect(getReceived()).toEqual(['1', '2', '3']);
  expect(EventMonitoringStore.isReceiving()).toBe(true);
});

test('recorders that were set up from one configuration each tell of their own events', async () => {
  const { demo } = await watch(['depot', 'depot']);
  const other = await startDemo({ recorders: ['depot'], isStranger: true });
  await other.setNaturalEvents(false);
  addService(other.url);
  // Three, and not two: the depot of the stranger is a recorder of its own and no second listing
  // of the first.
  await expect.poll(() => EventMonitoringStore.getLinkSources(GATE)).toHaveLength(3);
  await calmDown();
  for (const recorder of [DEPOT, SECOND_DEPOT]) await demo.triggerLink(recorder, GATE);
  await other.triggerLink(DEPOT, GATE);
  // The GUID is the same for all three events, so the recorder of the target camera is what shows
  // whether an event was assigned to the right one.
  const getCameras = () =>
    EventMonitoringStore.getReceivedEvents().map(({ event }) => findTargetCamera(event)?.server);
  await checkUntil(() => new Set(getCameras())).toEqual(new Set(ServerStore.getServers()));
  const before = (await demo.requests(path)).length;
  // An unclear answer leads to one more check for each recorder, so more requests are awaited here
  // to be sure that several rounds have passed.
  await checkUntil(async () => (await demo.requests(path)).length).toBeGreaterThan(before + 4);
  expect(getCameras()).toHaveLength(3);
});

test('a recorder that hangs holds up only its own events, which are received once it answers again', async () => {
  const { demo } = await watch(['depot', 'warehouse', 'campus'], 'Day Watch');
  // Whatever concerns the warehouse, on each path, while the same web service goes on answering
  // for the other recorders.
  const allOf = { path: '*', recorder: WAREHOUSE };
  await demo.triggerLink(WAREHOUSE, DELIVERY, 'first');
  await checkUntil(getReceived).toEqual(['first']);

  await demo.hold(allOf);
  await demo.forgetRequests();
  await checkUntil(async () => (await demo.requests()).length).toBeGreaterThan(0); // the one before is answered by then
  await demo.triggerLink(WAREHOUSE, DELIVERY, 'late');
  await demo.triggerLink(DEPOT, SIREN, 'near');
  // The event of the warehouse happened earlier but is still missing. Its recorder is left out
  // once it counts as silent, and the depot is asked without it.
  await checkUntil(getReceived).toEqual(['first', 'near']);
  await demo.release(allOf);
  // The warehouse has told nothing since the hold began, so the first check that includes it again
  // reaches back to that time.
  await checkUntil(getReceived).toEqual(['first', 'near', 'late']);
  await demo.forgetRequests();
  await checkUntil(async () => (await demo.requests()).length).toBeGreaterThan(2);
  expect(getReceived()).toHaveLength(3);
});

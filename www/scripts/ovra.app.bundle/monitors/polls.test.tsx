/*
 * Drives the application with a fake clock against a demo site and checks what its repeating
 * requests send and what their answers change. A test usually connects, moves the clock by one
 * period and waits for the action that reports success before it looks at the requests, the stores
 * or the frames on screen. Waiting must begin before the clock moves, or a quick answer would go
 * unnoticed. The request lists are emptied whenever they are read, so a comparison covers just
 * what was sent since the last look.
 */
import { countBy } from 'es-toolkit';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { calmDown, connectSite, nextTurn } from '../../../../test/browser/connectedSite';
import type { Demo } from '../../../../test/browser/demo';
import { serverNamed } from '../../../../test/browser/knownRecorders';
import { nextAction } from '../../../../test/browser/nextAction';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import SoftTriggerActions from '../actions/SoftTriggerActions';
import StatusActions from '../actions/StatusActions';
import { askForState, isStateCurrent, stateKeys } from '../libs/stateReports';
import { UxConstants } from '../libs/UxConstants';
import { FrameBorderColors } from '../overlays/FrameBorderColors';
import { LiveCameraFrameBorder } from '../overlays/LiveCameraFrameBorder';
import CameraStore from '../stores/CameraStore';
import SoftTriggerStore from '../stores/SoftTriggerStore';
import { Camera } from '../types/Camera';

/**
 * The clock is moved by the application's own periods, so the expected numbers count periods and
 * hold if a period is changed.
 */
const { keepAlive, medium: statusInterval } = UxConstants.interval;

const camerasOf = (name: string) => CameraStore.getSourceCameras(serverNamed(name));

describe('the keep-alives', () => {
  test.each([
    {
      of: 'a recorder that is open to all',
      options: { recorders: ['warehouse'] },
      useCredentials: false,
      sent: { verify: 10, 'GET resourcekey.web': 10 },
    },
    {
      of: 'a log-in behind that of the web service, whose token holds for an hour,',
      options: { serviceLogin: 'qdm' },
      useCredentials: true,
      sent: { verify: 10, notify: 10, 'GET resourcekey.web': 10 },
    },
  ] as const)('of $of are all that ten idle minutes bring', async ({ options, useCredentials, sent }) => {
    const { takeRequests, countSteps } = await connectSite(options, { useCredentials });
    // An empty list is asked for twice more, after 5 and 20 seconds, before anybody believes it.
    for (const seconds of [5, 20]) {
      vi.advanceTimersByTime(1000 * seconds);
      await calmDown();
    }
    // Drops what connecting has sent, so that the counts below belong to the ten minutes alone.
    await takeRequests();
    for (let minute = 0; minute < 10; minute += 1) {
      const checked = nextAction(ServerActions.checkSessionSuccess);
      vi.advanceTimersByTime(keepAlive);
      await checked;
      await calmDown(); // a poll that is still under way would leave its next turn out
    }
    // An empty list is asked for three times before it is believed.
    const requests = (await takeRequests()).filter((line) => !line.includes('archivetargets'));
    // Compares the whole tally, so a request of another kind fails the test just as an eleventh
    // check would.
    expect(countBy(requests, (line) => line)).toEqual(sent);

    // No quick loop is left running: ten wake-ups take minutes.
    expect(countSteps()).toBe(0);
    // The fake clock also drives `performance.now`, so this measures simulated time. A loop of 10
    // ms would get only 100 ms further in ten wake-ups, far less than one keep-alive period.
    const before = performance.now();
    for (let count = 0; count < 10; count += 1) vi.advanceTimersToNextTimer();
    expect(performance.now() - before).toBeGreaterThan(keepAlive);
  });

  test('log in to the web service again when it refuses its token, and not to its recorders', async () => {
    const { service, takeRequests } = await connectSite({ serviceLogin: 'qdm' });
    const { token } = service.auth;
    // Ends the log-in through a snapshot, while the token to be replaced is the one that
    // `service.auth` still holds.
    await answerOf((callback) => service.snapshot().auth.logout(callback));
    const checked = nextAction(ServerActions.checkSessionSuccess);
    vi.advanceTimersByTime(keepAlive);
    // This asks only that the old token is gone. The session check and the calm after it give the
    // new log-in time to be sent.
    await expect.poll(() => service.auth.token).not.toBe(token);
    await checked;
    await calmDown();
    // Lets through log-ins of both kinds, so a `POST login.web` would stand beside the expected
    // line and fail the test.
    const logIns = (await takeRequests()).filter((line) => /POST (auth|login)\.web$/.test(line));
    expect(logIns).toEqual(['POST auth.web']);
  });

  test('ask a recorder nothing that it has still to answer', async () => {
    const { demo, takeRequests } = await connectSite();
    await demo.hold('login.web');
    for (let minute = 0; minute < 5; minute += 1) {
      vi.advanceTimersByTime(keepAlive);
      await nextTurn();
      await nextTurn();
    }
    // Five periods have passed with the answers held back. Had the unanswered requests been
    // repeated in each of them, there would be more than these two.
    await expect.poll(() => demo.requests('login.web')).toHaveLength(2);
    expect(await takeRequests()).toEqual(expect.arrayContaining(['verify', 'notify']));
  });
});

describe('the status poll', () => {
  /** The items of each request since the last look. */
  async function takeAsked(demo: Demo) {
    const requests = await demo.requests('status.web');
    await demo.forgetRequests();
    // Turns a query into entries such as `camera 771` and leaves out the `s` parameter, which
    // names no item.
    return requests.map(({ query }) => query.flatMap(([kind, id]) => (kind === 's' ? [] : `${kind} ${id}`)));
  }

  async function nextStatus(cause: () => void) {
    // The promise is made before `cause` runs, so that an answer to the very request it triggers
    // can't be missed.
    const answered = nextAction(ServerActions.fetchStatusSuccess);
    cause();
    await answered;
  }
  const letIntervalPass = () => vi.advanceTimersByTime(statusInterval);

  test('asks for what is subscribed, for as long as anybody wants it and the application is in front', async () => {
    const { demo, phone, countSteps } = await connectSite();
    const gate = serverNamed('North Gate');
    const cameras = camerasOf('North Gate');
    const opener = new KZWEB2.Trigger(gate, '3');

    await nextStatus(() => SoftTriggerActions.subscribeToTriggerUpdates(opener));
    // Two subscriptions and one cancellation leave one for each camera. It must still be asked
    // for, and only once per request, which the second list below shows.
    for (const camera of [...cameras, ...cameras]) StatusActions.subscribeCamera(camera);
    for (const camera of cameras) StatusActions.unsubscribeCamera(camera);
    await nextTurn();
    await nextStatus(letIntervalPass);
    // Another object with the same recorder and id ends the subscription, so subscriptions are
    // matched by what they name and not by identity.
    SoftTriggerActions.unsubscribeFromTriggerUpdates(new KZWEB2.Trigger(gate, '3'));
    await nextTurn();
    await nextStatus(letIntervalPass);
    expect(await takeAsked(demo)).toEqual([
      ['trigger 3'],
      ['camera 771', 'camera 1027', 'trigger 3'],
      ['camera 771', 'camera 1027'],
    ]);

    phone.pause();
    await nextTurn();
    // Not a single timer may be left while the application is in the background. Resuming then
    // asks at once, with no interval passing.
    expect([vi.getTimerCount(), countSteps()]).toEqual([0, 0]);
    await nextStatus(() => phone.resume());
    await calmDown();

    const timers = vi.getTimerCount();
    for (const camera of cameras) StatusActions.unsubscribeCamera(camera);
    await nextTurn();
    // These were the last subscriptions, so the timer of the poll must go, and no other one with
    // it.
    expect(vi.getTimerCount()).toBe(timers - 1);
  });

  test('tells of motion and of lost video also where a recorder wants no log-in', async () => {
    const { demo } = await connectSite({ recorders: ['warehouse'] }, { useCredentials: false });
    await demo.setCameraStatus(12, 771, { motion: true });
    await demo.setCameraStatus(12, 1027, { loss: true });
    for (const camera of CameraStore.getAllSourceCameras()) StatusActions.subscribeCamera(camera);
    const reported = () =>
      camerasOf('Warehouse').map((camera) => {
        // There is no status before the first answer. Both values are undefined then, and the
        // polling below goes on.
        const { motion, loss } = CameraStore.getStatus(new Camera(camera)) ?? {};
        return { motion, loss };
      });
    await expect.poll(reported).toEqual([
      { motion: true, loss: false },
      { motion: false, loss: true },
    ]);
  });

  test('frames no motion that nobody has confirmed for three polls, but what was dark stays so', async () => {
    const { demo } = await connectSite();
    const gate = serverNamed('North Gate');
    const sources = camerasOf('North Gate');
    await demo.setCameraStatus(1, 771, { motion: true });
    await demo.setCameraStatus(1, 1027, { loss: true });
    const { container } = render(
      sources.map((source) => <LiveCameraFrameBorder key={source.name} camera={new Camera(source)} />),
    );
    const getFrames = () =>
      [...container.querySelectorAll<HTMLElement>('[data-color]')].map(({ dataset }) => dataset.color);
    const { motion, loss } = FrameBorderColors;
    for (const source of sources) StatusActions.subscribeCamera(source);
    await expect.poll(getFrames).toEqual([motion, loss]);

    await calmDown();
    // Requests still go out but are never answered, so nothing confirms the motion from here on.
    const ask = vi.spyOn(gate, 'getStatus').mockImplementation(() => undefined);
    letIntervalPass();
    await nextTurn();
    letIntervalPass();
    await nextTurn();
    // Two silent intervals aren't enough to drop the motion; the third one is.
    expect(getFrames()).toEqual([motion, loss]);
    letIntervalPass();
    askForState(); // which looks for what has grown old, as a timer does
    await expect.poll(getFrames).toEqual([loss]);
    // Outdated motion says nothing against the picture, whereas lost video counts as lost until an
    // answer says otherwise.
    expect(sources.map((source) => CameraStore.hasVideo(new Camera(source)))).toEqual([true, false]);

    ask.mockRestore();
    // The last unanswered request still blocks the next one. Six intervals are what it takes until
    // the poll gives up waiting, as the last test of this group counts.
    await nextStatus(() => vi.advanceTimersByTime(6 * statusInterval));
    await expect.poll(getFrames).toEqual([motion, loss]);
  });

  test('tells of all that is left when a camera has been deleted, and asks no more often than before', async () => {
    const { demo } = await connectSite();
    const gate = serverNamed('North Gate');
    const [gone, left] = camerasOf('North Gate');
    const [trigger] = SoftTriggerStore.getTriggers(gate);
    if (!gone || !left || !trigger) throw new Error('Two cameras and a trigger were expected.');
    // Deleted at the recorder only: the camera object taken before is still subscribed below, as
    // by a page that hasn't heard of it.
    await demo.deleteItem(1, 'cameras', gone.name);
    for (const camera of [gone, left]) StatusActions.subscribeCamera(camera);
    await nextStatus(() => SoftTriggerActions.subscribeToTriggerUpdates(trigger));
    const isKnown = (camera: KZWEB2.Camera) => CameraStore.getStatus(new Camera(camera)) !== undefined;
    await expect.poll(() => [gone, left].map(isKnown)).toEqual([false, true]);
    await expect.poll(() => isStateCurrent(stateKeys.trigger(trigger))).toBe(true);

    await calmDown();
    await takeAsked(demo);
    await nextStatus(letIntervalPass);
    // One interval brings one request, and the deleted camera is no longer in it.
    expect(await takeAsked(demo)).toEqual([[`camera ${left.id}`, `trigger ${trigger.id}`]]);
  });

  test('tells of a trigger only when its state has changed', async () => {
    await connectSite();
    const opener = SoftTriggerStore.getTriggerById(serverNamed('North Gate'), 3);
    if (!opener) throw new Error('The trigger was not fetched.');
    await nextStatus(() => SoftTriggerActions.subscribeToTriggerUpdates(opener));
    const onChange = vi.fn();
    onTestFinished(SoftTriggerStore.listen(onChange));

    // Set by hand to differ from what the recorder reports. The first poll corrects it to off and
    // tells the listeners; the second brings off again and must stay silent.
    opener.state = KZWEB2.triggerState.on;
    await nextStatus(letIntervalPass);
    await nextStatus(letIntervalPass);
    expect(opener.state).toBe(KZWEB2.triggerState.off);
    expect(onChange).toHaveBeenCalledOnce();
  });

  test('asks for a trigger as soon as it appears, and believes nothing that was asked before it was switched', async () => {
    const { demo } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
    const [gate, siren] = SoftTriggerStore.getAllTriggers();
    if (!gate || !siren) throw new Error('Two triggers were expected.');
    await nextStatus(() => SoftTriggerActions.subscribeToTriggerUpdates(gate));
    await nextStatus(() => SoftTriggerActions.subscribeToTriggerUpdates(siren));
    const [first, second] = [`trigger ${gate.id}`, `trigger ${siren.id}`];
    // The second subscription doesn't wait for the interval, and its request covers the first
    // trigger as well.
    expect(await takeAsked(demo)).toEqual([[first], [first, second]]);

    await demo.seizeOne('status.web');
    letIntervalPass();
    // The request must have left before the switch, or its answer wouldn't be outdated.
    await expect.poll(() => demo.requests('status.web')).toHaveLength(1);
    const switched = nextAction(SoftTriggerActions.reportSwitch);
    SoftTriggerActions.setSoftTriggerState({ softTrigger: siren, state: KZWEB2.triggerState.on });
    await switched;
    // The answer held back was asked for before the siren was switched on, so it must not turn the
    // state back.
    await nextStatus(() => void demo.release('status.web'));
    expect(siren.state).toBe(KZWEB2.triggerState.on);
    siren.release();
  });

  test('waits for an answer that is late, but not for ever', async () => {
    await connectSite();
    const ask = vi.spyOn(serverNamed('North Gate'), 'getStatus').mockImplementation(() => undefined);
    for (const camera of camerasOf('North Gate')) StatusActions.subscribeCamera(camera);
    const counts = [];
    for (let period = 0; period < 8; period += 1) {
      await nextTurn();
      // Counted before the interval passes, so the first number is what subscribing alone has
      // caused: one request for both cameras. The seventh number is the first after six intervals,
      // when the silent request is given up and a second one is sent.
      counts.push(ask.mock.calls.length);
      letIntervalPass();
    }
    expect(counts).toEqual([1, 1, 1, 1, 1, 1, 2, 2]);
  });
});

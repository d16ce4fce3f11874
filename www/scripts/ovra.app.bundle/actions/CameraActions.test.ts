/*
 * Drives the camera actions against a demo recorder and checks which requests reach it, in which
 * order, and what the stores and snackbars show afterwards. Most tests are about motors: a camera
 * that was set moving must be stopped, whatever happens to answers, network, session or device.
 * The start functions build on each other, from a logged-in recorder to one whose camera turns or
 * whose stop is held back. Answers travel in real time while a stopped clock moves only by
 * `passTime`, so a test lets the answers in first and then lets time pass. The later tests cover
 * digital-PTZ views, presets, camera names and on-screen text.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { DemoOptions } from '../../../../demo/steering';
import { addService } from '../../../../test/browser/addService';
import { resultsOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { startDepot } from '../../../../test/browser/depot';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { nextAction } from '../../../../test/browser/nextAction';
import { operator } from '../../../../test/browser/operator';
import { sleepThrough } from '../../../../test/browser/sleepThrough';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import { watchLog } from '../../../../test/browser/watchLog';
import * as KZWEB2 from '../../api-v2';
import { setLoginRenewal } from '../../api-v2/server/renewLogin';
import { runLater } from '../libs/flux/runLater';
import { RequestStatusTypes } from '../libs/RequestStatusTypes';
import { FontColor, type OsdChanges, Position } from '../libs/video/OSD';
import ApplicationStore from '../stores/ApplicationStore';
import CameraStore from '../stores/CameraStore';
import PanelStore from '../stores/PanelStore';
import { Camera } from '../types/Camera';
import { PTZControlDirections } from '../types/PtzTypes';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { getServerKey } from '../types/StoreUtils';
import ApplicationActions from './ApplicationActions';
import CameraActions from './CameraActions';
import PanelActions from './PanelActions';
import { afterMoves } from './ptzMoves';
import ServerActions from './ServerActions';
import ServiceActions from './ServiceActions';

beforeEach(forgetRun);

const { urls } = KZWEB2;
const { up, none } = PTZControlDirections;

const press = (camera: KZWEB2.Camera) => CameraActions.ptzMove({ camera: new Camera(camera), direction: up });
const release = (camera: KZWEB2.Camera) =>
  CameraActions.ptzMove({ camera: new Camera(camera), direction: none });

/** North Gate, with the operator logged in, and its camera with a motor. */
async function startGate(options: DemoOptions = {}) {
  const demo = await startDemo({ recorders: ['northGate'], anyOrigin: true, ...options });
  const service = addService(demo.url);
  await resultsOf((callback) => service.auth.getType(callback));
  await resultsOf((callback) => service.auth.authenticate(callback, operator.username, operator.password));
  const [servers] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  ServiceActions.fetchServersSuccess(service, servers);
  const [gate] = servers;
  if (!gate) throw new Error('The gate is missing.');
  // Starts listening before the log-in is asked for, so that its success cannot slip by unnoticed.
  const loggedIn = nextAction(ServerActions.performLoginSuccess);
  ServerActions.performLogin(gate, ServerLoginTypes.explicit, operator.username, operator.password);
  await loggedIn;
  const [cameras] = await resultsOf<[KZWEB2.Camera[]]>((callback) => gate.getCameras(callback));
  const camera = cameras.find(({ ptz }) => ptz);
  if (!camera) throw new Error('The gate has no PTZ camera.');
  // The set-up has sent requests of its own; from here on the demo lists only what a test causes.
  await demo.forgetRequests();

  // Read once, after the log-in, so that `sent` goes on matching the same session when a test logs
  // out.
  const session = gate.sessionId;

  /** The directions, presets and log-outs that were sent within the session, in their order. */
  const sent = async () => {
    const requests = await demo.requests();
    return requests.flatMap(({ path, query, form }) => {
      // Parameters may come in the address or in the body; where both have the same key, the body
      // wins.
      const data = new Map([...query, ...form]);
      if (data.get('s') !== session) return [];
      if (path === urls.logout) return 'log-out';
      // A preset counts as such even if it has a direction too. A request with neither becomes an
      // empty list, which `flatMap` drops.
      return data.has('preset') ? 'preset' : (data.get('dir') ?? []);
    });
  };
  return { demo, gate, camera, sent };
}

/** The same with a motor that turns, and a stop that gets no answer until the demo releases it. */
async function startStopping() {
  const site = await startGate();
  const { demo, gate, camera } = site;
  press(camera);
  await allAnswered(gate);
  stopClock(); // it waits no longer than a moment
  // Held only now, after the move has been answered: the release below then meets a motor known to
  // turn, and its stop is the one request without an answer.
  await demo.hold(urls.ptz);
  release(camera);
  return site;
}

/**
 * Waits for the commands of the whole recorder, not of one camera, since `afterMoves` goes by the
 * key of the recorder.
 */
const allAnswered = (server: KZWEB2.Server) =>
  new Promise<void>((resolve) => afterMoves(getServerKey(server), resolve));

test('a motor gets one move and one stop, and a further stop when the first may have overtaken the move', async () => {
  const { demo, gate, camera, sent } = await startGate();
  press(camera);
  await allAnswered(gate);
  release(camera);
  await allAnswered(gate);
  // The move was answered before the release, so a single stop is enough.
  expect(await sent()).toEqual(['up', 'none']);

  stopClock(); // what is held too long counts as lost
  await demo.hold(urls.ptz);
  press(camera);
  // The move must have reached the demo before the release, or there would be no unanswered move
  // for the stop to overtake.
  await expect.poll(sent).toHaveLength(3);
  release(camera);
  await expect.poll(sent).toHaveLength(4);
  await demo.release(urls.ptz);
  // The first two are from the first half. Then come the held move, the stop sent beside it, and
  // the further stop that follows once the answers are in.
  await expect.poll(sent).toEqual(['up', 'none', 'up', 'none', 'none']);
});

test('a motor sets off again only when it has taken the stop before, and then for as long as the press has lasted', async () => {
  const { demo, camera, sent } = await startStopping();
  press(camera);
  // This press begins and ends while the earlier stop is unanswered, so only its length is left to
  // go by: 250 ms.
  passTime(250);
  release(camera);
  await expect.poll(sent).toEqual(['up', 'none']);
  await demo.release(urls.ptz);
  await expect.poll(sent).toEqual(['up', 'none', 'up']);
  // The late move has to last 250 ms as well: after 249 there is still no stop, and one more
  // millisecond brings it.
  passTime(249);
  expect(await sent()).toEqual(['up', 'none', 'up']);
  passTime(1);
  await expect.poll(sent).toEqual(['up', 'none', 'up', 'none']);
});

test('a motor does not set off after a sleep of the device, but is stopped all the same', async () => {
  const { demo, gate, camera, sent } = await startStopping();
  press(camera);
  await expect.poll(sent).toEqual(['up', 'none']);
  sleepThrough(60_000);
  await demo.release(urls.ptz);
  await allAnswered(gate);
  release(camera);
  await allAnswered(gate);
  // There is no second 'up': the press that waited through the sleep is dropped, yet a further
  // stop still goes out.
  expect(await sent()).toEqual(['up', 'none', 'none']);
});

test('a stop that is lost in a dead spot is sent again', async () => {
  const { demo, gate, camera, sent } = await startGate();
  press(camera);
  await allAnswered(gate);
  await demo.setOffline(true);
  release(camera);
  await allAnswered(gate);
  await demo.setOffline(false);
  // One stop is listed although it was tried twice, because the attempt made while offline never
  // reached the demo.
  await expect.poll(sent).toEqual(['up', 'none']);
});

test('a stop that gets no answer is soon sent again', async () => {
  const { gate, sent } = await startStopping();
  await expect.poll(sent).toEqual(['up', 'none']);
  // After 3000 ms without an answer the stop counts as lost, and 1000 ms later its repeat is due.
  // The wait between the two steps lets the loss be noticed, so that the second span begins to run
  // at all.
  passTime(3000);
  await allAnswered(gate);
  passTime(1000);
  await expect.poll(sent).toEqual(['up', 'none', 'none']);
});

test('no repeat of a lost stop is wasted while the device has no network, and its return waits for none', async () => {
  const { demo, gate, camera, sent } = await startGate();
  press(camera);
  await allAnswered(gate);
  stopClock();
  // Only what the browser says about its network is faked. Requests still get through, so the
  // first stop reaches the demo and is answered with the 500 below.
  const network = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  onTestFinished(() => network.mockRestore());
  await demo.answer(urls.ptz, { status: 500 });
  release(camera);
  // Five minutes pass, a minute at a time, and answers are let in before each, so that a repeat
  // due at any of these points would show.
  for (let minute = 0; minute < 5; minute++) {
    await allAnswered(gate);
    passTime(60_000);
    expect(await sent()).toEqual(['up', 'none']);
  }

  network.mockReturnValue(true);
  // No time passes here. With the clock stopped, the repeat can only come from the event itself.
  window.dispatchEvent(new Event('online'));
  await expect.poll(sent).toEqual(['up', 'none', 'none']);
  await allAnswered(gate);
  // The demo still answers 500, so that repeat was lost too, the stop is still owed, and the next
  // return of the network brings another.
  window.dispatchEvent(new Event('online'));
  await expect.poll(sent).toEqual(['up', 'none', 'none', 'none']);
});

/** A camera that turns, and must be stopped. */
async function startTurning() {
  const site = await startGate();
  const { gate, camera, sent } = site;
  press(camera);
  await allAnswered(gate);
  stopClock();
  /** What is sent until nothing more comes, however long that takes. */
  const sentInTheEnd = async () => {
    // Twelve minutes on the stopped clock, which take only moments. Each round lets the answers in
    // before the jump of a minute, because a request still under way would otherwise count as lost
    // for want of time. The inner loop runs twice, as an answer may lead to another command that
    // has to be answered too.
    for (let minutes = 0; minutes < 12; minutes++) {
      for (let step = 0; step < 2; step++) {
        await allAnswered(gate);
        await new Promise<void>(runLater); // what follows the answer leaves
      }
      await allAnswered(gate);
      passTime(60_000);
    }
    return sent();
  };
  return { ...site, sentInTheEnd };
}

/**
 * An answer that arrives in good order and says no, unlike a 500, which leaves open what the
 * recorder did.
 */
const refusal = { body: { success: false } };
/**
 * Matches stops alone, so that moves to the same address keep their normal answers.
 */
const stops = { path: urls.ptz, action: 'stop' };

test.each([{ status: 500 }, refusal, { body: '<html>Please log in</html>' }])(
  'a stop that is answered $status $body is sent until it is taken',
  async (answer) => {
    const { demo, camera, sentInTheEnd } = await startTurning();
    // Answers are used up one per request, and the last one holds for all that follow. Three
    // failures and then a normal answer make four stops: the first and three repeats.
    await demo.answer(stops, answer, answer, answer, {});
    release(camera);
    expect(await sentInTheEnd()).toEqual(['up', 'none', 'none', 'none', 'none']);
  },
);

const choosePreset = (camera: KZWEB2.Camera) =>
  CameraActions.recallPtzPreset({ camera: new Camera(camera), preset: new KZWEB2.PtzPreset('1') });

test.each([
  { what: 'a preset', follow: choosePreset, answer: {}, commands: ['preset'] },
  { what: 'a lost preset', follow: choosePreset, answer: { status: 500 }, commands: ['preset', 'none'] },
  { what: 'a move', follow: press, answer: {}, commands: ['up'] },
  { what: 'a lost move', follow: press, answer: { status: 500 }, commands: ['up', 'none'] },
])('after a lost stop, $what is followed by no other one than it needs', async (given) => {
  const { demo, gate, camera, sentInTheEnd } = await startTurning();
  // The first answer loses the stop, the second is for the command that follows, and the rest are
  // normal. A command that is taken makes a repeat of the old stop needless. One that is lost may
  // still have set the motor going, so a stop comes after it: 'up', 'none', 'up', 'none' for a
  // lost move.
  await demo.answer(urls.ptz, { status: 500 }, given.answer, {});
  release(camera);
  await allAnswered(gate);
  given.follow(camera);
  expect(await sentInTheEnd()).toEqual(['up', 'none', ...given.commands]);
});

test.each([
  { failures: 2, patience: 3000, told: [] },
  {
    failures: 99,
    patience: 4000,
    told: ['No answer about Front door. The action may have been carried out.'],
  },
])('a log-out waits for a stop that is lost $failures times, for some seconds', async (given) => {
  const { demo, gate, camera, sent } = await startTurning();
  // With 2 failures the third stop is taken and the log-out follows it. With 99 none is taken
  // within the patience, so the log-out goes ahead without one and the user is told.
  await demo.answer(stops, ...Array(given.failures).fill({ status: 500 }), {});
  release(camera);
  await allAnswered(gate);
  ServerActions.performLogout(gate, ServerLoginTypes.explicit);
  // The second stop comes without any time passing: the log-out itself sends it at once instead of
  // waiting for the next repeat.
  await expect.poll(sent).toEqual(['up', 'none', 'none']);
  await allAnswered(gate);
  await new Promise<void>(runLater); // the pause begins
  passTime(given.patience);
  await expect.poll(async () => (await sent()).at(-1)).toBe('log-out');
  expect(shownMessages()).toEqual(given.told);
});

test('a stop that is refused for want of a log-in goes on until there is one', async () => {
  const { demo, gate, camera, sentInTheEnd } = await startTurning();
  setLoginRenewal(async () => 'missing');
  onTestFinished(() => setLoginRenewal(async () => 'holds'));
  // Twelve refusals, more than the eight after which a recorder is believed when the log-in holds.
  await demo.answer(stops, ...Array(12).fill(refusal), {});
  release(camera);
  const before = await sentInTheEnd();
  // More than nine entries, that is 'up' and eight stops, shows that the repeats did not end where
  // those for a plain refusal do.
  expect(before.length).toBeGreaterThan(9);
  ServerActions.performLoginSuccess(gate, ServerLoginTypes.explicit);
  // 'up', the twelve refused stops and the thirteenth, which is taken, make fourteen entries.
  expect((await sentInTheEnd()).slice(0, 14)).toEqual(['up', ...Array(13).fill('none')]);
});

const notAllowed = 'Unable to perform action on Front door';

test('whoever may not steer a camera is told once, and no stop is repeated for them', async () => {
  const { demo, gate, camera, sent } = await startGate();
  await demo.answer(urls.ptz, refusal);
  press(camera);
  // The refusal of the move has to be known before the release. It tells that the motor never
  // started, which is why the one stop below needs no repeat.
  await expect.poll(shownMessages).toEqual([notAllowed]);
  stopClock();
  release(camera);
  await allAnswered(gate);
  passTime(60_000);
  await allAnswered(gate);
  expect(await sent()).toEqual(['up', 'none']);
  expect(shownMessages()).toEqual([notAllowed]);
});

test('a recorder that goes on refusing a stop is believed after some minutes, and the user is told', async () => {
  const { demo, camera, sentInTheEnd } = await startTurning();
  await demo.answer(stops, refusal);
  release(camera);
  // Here the move was taken before the refusals began, so the camera may really be turning and the
  // stop is repeated: eight in all, the first included. The twelve minutes that pass are more than
  // these repeats take.
  expect(await sentInTheEnd()).toEqual(['up', ...Array(8).fill('none')]);
  expect(shownMessages()).toEqual([notAllowed]);
});

test.each([
  { until: 'the camera moves', isReleased: false, directions: ['up', 'up'] },
  { until: 'the release', isReleased: true, directions: ['up', 'none'] },
])('a move that needs a new log-in waits for it until $until', async ({ isReleased, directions }) => {
  const { demo, gate, camera } = await startGate();
  // Does nothing until a renewal is asked for; from then on it is the function that ends that
  // renewal.
  let logIn = () => {};
  setLoginRenewal(() => new Promise((resolve) => (logIn = () => resolve('renewed'))));
  onTestFinished(() => setLoginRenewal(async () => 'holds'));
  // Only the first move is refused, so whatever is sent after the log-in is taken.
  await demo.answerOne(urls.ptz, refusal);
  press(camera);
  await allAnswered(gate);
  // A release during the log-in makes the move pointless: only a stop follows then. Without it the
  // same move is sent a second time.
  if (isReleased) release(camera);
  logIn();
  // Reads every direction that was sent, whatever session it belongs to, as the log-in is renewed
  // in between.
  const readDirections = async () =>
    (await demo.requests(urls.ptz)).map(({ form }) => new Map(form).get('dir'));
  await expect.poll(readDirections).toEqual(directions);
  // Ends the move in the case that had no release so far.
  release(camera);
  await allAnswered(gate);
});

test.each<{ what: string; end: (gate: KZWEB2.Server) => void; last?: string }>([
  { what: 'a pause', end: () => ApplicationActions.setRunState(true) },
  { what: 'a reset', end: () => ApplicationActions.resetAllData(), last: 'log-out' },
  { what: 'a recorder that is switched off', end: ServerActions.disableServer },
  {
    what: 'a web service that is switched off',
    end: ({ service }) => ServiceActions.disableService(service),
    last: 'log-out',
  },
  {
    what: 'a log-out',
    end: (gate) => ServerActions.performLogout(gate, ServerLoginTypes.explicit),
    last: 'log-out',
  },
  {
    what: 'a log-out of a recorder that is open to all',
    end: (gate) => ServerActions.performLogout(gate, ServerLoginTypes.none),
  },
])('$what stops a moving camera while the session still holds', async ({ end, last = [] }) => {
  const { demo, gate, camera, sent } = await startGate();
  stopClock();
  await demo.hold(urls.ptz);
  press(camera);
  await expect.poll(sent).toEqual(['up']);
  // The move is still unanswered here, so the stop may overtake it, and a further one is needed
  // before the session may end.
  end(gate);
  await expect.poll(sent).toEqual(['up', 'none']);
  await demo.release(urls.ptz);
  // Where no log-out is expected, `last` is an empty list, which `flat` removes. Elsewhere the
  // log-out must come after both stops, since a stop sent later would have no session.
  await expect.poll(sent).toEqual(['up', 'none', 'none', last].flat());
});

test('the log-in to a web service itself lasts until its cameras stand still', async () => {
  startFakePhone();
  const { demo, gate, camera } = await startGate({ serviceLogin: 'qdm' });
  stopClock();
  await demo.hold(urls.ptz);
  press(camera);
  ServiceActions.disableService(gate.service);
  // Both the move and the stop must be on their way before the answers are let go.
  await expect.poll(() => demo.requests(urls.ptz)).toHaveLength(2);
  await demo.release(urls.ptz);
  await expect.poll(() => demo.requests(urls.authLogout)).toHaveLength(1);
  const loggedIn = (await demo.requests()).filter(({ headers }) => headers.authorization);
  const { ptz, logout, authLogout } = urls;
  // The move, the stop and its repeat come first, then the log-out from the recorder, and the one
  // from the service last. All five carry the authorization, so the log-in to the service outlasts
  // the others.
  expect(loggedIn.map(({ path }) => path)).toEqual([ptz, ptz, ptz, logout, authLogout]);
});

test('a digital-PTZ view takes step after step until the release, but none while two are unanswered', async () => {
  const { demo, depot, fetchCamera, sentTo } = await startDepot();
  const reception = await fetchCamera('reception');
  const [view] = await resultsOf<[KZWEB2.Camera]>((callback) =>
    reception.createDigitalPtzCamera(callback, KZWEB2.digitalPtzTypes.normal),
  );
  // Lines without a direction yield an empty list and vanish.
  const steps = async () => (await sentTo(urls.ptz)).flatMap((line) => /dir=(\w+)/.exec(line)?.[1] ?? []);
  stopClock();
  press(view);
  await allAnswered(depot);
  // One millisecond short of 50, the next step is not yet due.
  passTime(49);
  expect(await steps()).toEqual(['up']);
  await demo.hold(urls.ptz);
  passTime(500);
  // One step was answered before the hold, and two are waiting. However much of the 500 ms is
  // left, no fourth is sent.
  await expect.poll(steps).toEqual(['up', 'up', 'up']);
  release(view);
  // Time in which further steps would show if the release had not ended them.
  passTime(500);
  await demo.release(urls.ptz);
  await allAnswered(depot);
  expect(await steps()).toEqual(['up', 'up', 'up', 'none']);
});

test('a camera that cannot be steered is sent nothing, and what was set for it is kept all the same', async () => {
  const { fetchCamera, sentTo } = await startDepot();
  const [aisle, reception] = [await fetchCamera('aisle'), await fetchCamera('reception')];
  const readLog = await watchLog('PTZ');
  press(aisle);
  CameraActions.setPtzSpeed({ camera: aisle, speed: 20 });
  CameraActions.setDigitalPtzSpeed({ camera: reception, speed: 30 });
  expect(CameraStore.getPtzSpeed(aisle)).toBe(20);
  // This camera is not a view but its own source, so the speed is only stored for views to come
  // and no command is tried.
  expect(CameraStore.getDigitalPtzSpeed(reception)).toBe(30);
  // One entry for the press and one for the speed of the aisle camera. The digital speed adds
  // none.
  expect(await readLog()).toHaveLength(2);
  expect(await sentTo(urls.ptz)).toEqual([]);
});

test('presets without a name are numbered, and a page can tell how far the request has come', async () => {
  const { demo, fetchCamera } = await startDepot();
  const camera = new Camera(await fetchCamera('yard'));
  const fetchPresets = async () => {
    const answered = nextAction(CameraActions.getPtzPresetsCompleted, CameraActions.getPtzPresetsFailed);
    CameraActions.getPtzPresets(camera);
    // Read before anything is awaited, while the request is still under way.
    const before = CameraStore.getPtzPresetsStatus(camera);
    await answered;
    const names = CameraStore.getPtzPresets(camera)?.map(({ name }) => name);
    return { before, after: CameraStore.getPtzPresetsStatus(camera), names };
  };
  const { notRequested, pending, succeeded, failed } = RequestStatusTypes;
  expect(CameraStore.getPtzPresetsStatus(camera)).toBe(notRequested);

  const presets = [{ id: 1 }, { id: 2, name: 'Gate' }, { id: 3, name: '' }];
  await demo.answer(urls.ptz, { body: { Presets: presets } }, { status: 500 });
  // Only presets without a name are counted, so the one with id 3 becomes number 2. A missing name
  // and an empty one are treated alike.
  const names = ['Unnamed Preset 1', 'Gate', 'Unnamed Preset 2'];
  expect(await fetchPresets()).toEqual({ before: pending, after: succeeded, names });
  // The failure changes the status but leaves the names that were read before.
  expect(await fetchPresets()).toEqual({ before: pending, after: failed, names });
});

test('a camera gets its new name wherever it is shown, and keeps the old one when the recorder refuses', async () => {
  const { demo, depot, fetchCamera } = await startDepot();
  const listed = await fetchCamera('aisle');
  ServerActions.fetchCamerasSuccess(depot, [listed]);
  // Fetched a second time, so that the panel holds a different object from the list and both have
  // to be renamed.
  PanelActions.setCamera({ id: 'live', camera: new Camera(await fetchCamera('aisle')), slot: 0 });
  const names = () =>
    [...CameraStore.getCameras(), ...PanelStore.getCamerasArray('live')].map(({ name }) => name);

  const renamed = nextAction(CameraActions.setCameraNameSuccess);
  CameraActions.setCameraName({ camera: new Camera(listed), name: 'Aisle 4' });
  await renamed;
  expect(names()).toEqual(['Aisle 4', 'Aisle 4']);

  await demo.hold(urls.camera);
  for (const name of ['Aisle 44', 'Aisle 4']) {
    CameraActions.setCameraName({ camera: new Camera(listed), name });
  }
  // The first rename and 'Aisle 44', which is held. 'Aisle 4' is not sent yet, because changes to
  // one camera take turns; side by side, the older name could arrive last and stay.
  await expect.poll(() => demo.requests(urls.camera)).toHaveLength(2);
  await demo.release(urls.camera);
  await expect.poll(() => demo.requests(urls.camera)).toHaveLength(3);
  const [, first, last] = await demo.requests(urls.camera);
  // If the end of the earlier request is unknown, Infinity makes the comparison fail instead of
  // letting it pass unproved.
  expect(last?.time, 'the last name waits for its turn').toBeGreaterThanOrEqual(first?.endedAt ?? Infinity);

  await demo.answer(urls.camera, { body: { success: false, errorText: 'Locked' } });
  CameraActions.setCameraName({ camera: new Camera(listed), name: 'Aisle 5' });
  // The recorder's own text, 'Locked', goes to the log; the user gets the general message.
  await expect.poll(shownMessages).toEqual(['Failed to change camera name.']);
  expect(names()).toEqual(['Aisle 4', 'Aisle 4']);

  // A cut connection is no refusal: the name may have been changed, so the message says that
  // instead of reporting a failure.
  await demo.answer(urls.camera, { fault: 'cut' });
  CameraActions.setCameraName({ camera: new Camera(listed), name: 'Aisle 5' });
  await expect
    .poll(shownMessages)
    .toContain('No answer about Aisle 4. The action may have been carried out.');
});

const shownMessages = () => ApplicationStore.getState().snackbars.map(({ message }) => message);

/** The car park, whose text has a background and a colour that the application doesn't know. */
async function startCarPark() {
  const { demo, depot, fetchCamera } = await startDepot();
  const carPark = await fetchCamera('carPark');
  ServerActions.fetchCamerasSuccess(depot, [carPark]);

  const known = () => {
    const osd = CameraStore.getOsdForCamera(new Camera(carPark));
    if (!osd) throw new Error('The text of the car park is unknown.');
    return osd;
  };
  const save = (osd: OsdChanges, camera = carPark) => CameraActions.setOsdInfo({ camera, osd });
  const written = async () =>
    (await demo.requests(urls.camera))
      .filter(({ method }) => method === 'POST')
      .map(({ form }) => Object.fromEntries(form));
  return { demo, carPark, known, save, written };
}

test('a change of on-screen text leaves the other settings of the recorder as they are, and none takes back another', async () => {
  const { carPark, known, save, written } = await startCarPark();
  expect(known()).toMatchObject({ position: Position.topLeft, font: { name: 'Arial' } }); // made up so far

  save({ position: Position.bottomRight });
  save({ content: ['name', 'date'] }, Object.assign(carPark.cloneCamera(), { id: 9001 })); // a digital-PTZ view
  save({ position: Position.bottomRight }); // as it is by then
  // Three saves but two writes: the last one asks for the position that the recorder has by then.
  await expect.poll(async () => (await written()).length).toBe(2);
  await expect.poll(() => known().content).toEqual(['name', 'date']);
  const kept = {
    fontName: 'Sans',
    kzFontColor: `${0xff8c00}`,
    backgroundEnabled: 'true',
    backgroundAlpha: '50',
  };
  // Each write carries the full set of values, including those nobody changed. The second still
  // has position '9' from the first, though it was only asked to change the content.
  expect(await written()).toMatchObject([
    { ...kept, position: '9', display: '1' },
    { ...kept, position: '9', display: '5' },
  ]);
  // The store shows yellow for a colour it has no name for, while the writes above keep the
  // recorder's own value. What is shown must not find its way back into a write.
  expect(known()).toMatchObject({
    position: Position.bottomRight,
    font: { name: 'Sans', color: FontColor.yellow },
  });
});

test('nothing is written when the text cannot be read, and the user is told, also when nobody knows', async () => {
  const { demo, carPark, known, save, written } = await startCarPark();
  // A change begins with reading what is there. Without that, the values to be kept are unknown,
  // so nothing may be written.
  await demo.answer({ path: urls.camera, method: 'GET' }, { status: 500 });
  const before = known();
  save({ position: Position.none });
  await expect.poll(shownMessages).toEqual(['Failed to change the display settings.']);
  // The very same object, so the store was not touched by the failed change.
  expect(known()).toBe(before);
  expect(await written()).toEqual([]);

  // Without an answer given, reading works normally again, so that this time the change gets as
  // far as the write.
  await demo.answer({ path: urls.camera, method: 'GET' });
  await demo.answer({ path: urls.camera, method: 'POST' }, { status: 502 });
  save({ position: Position.none });
  const silence = `No answer about ${carPark.name}. The action may have been carried out.`;
  await expect.poll(shownMessages).toContain(silence);
});

test('on-screen text is read again when it was read more than a minute ago', async () => {
  const { demo, carPark, known } = await startCarPark();
  const secondsAgo = (seconds: number) => new Date(Date.now() - 1000 * seconds);
  const read = nextAction(CameraActions.osdSuccess);
  // The limit is 60 seconds: 59 still count as known and send nothing, 61 lead to the one request
  // expected below.
  CameraActions.getOsdInfo({ camera: carPark, lastUpdated: secondsAgo(59) });
  CameraActions.getOsdInfo({ camera: carPark, lastUpdated: secondsAgo(61) });
  await read;
  expect(await demo.requests(urls.camera)).toHaveLength(1);
  expect(known()).toMatchObject({ content: ['name'], font: { name: 'Sans' }, lastUpdated: expect.any(Date) });
});

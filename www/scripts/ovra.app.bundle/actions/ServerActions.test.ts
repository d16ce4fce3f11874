import { expect, test, vi } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { nextTurn } from '../../../../test/browser/connectedSite';
import { startDemo } from '../../../../test/browser/demo';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import CameraStore from '../stores/CameraStore';
import '../stores/ServerStore'; // forgets who is logged in
import { Camera } from '../types/Camera';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { fetchStatus } from './fetchStatus';
import ServerActions from './ServerActions';

const { notSet, none, auto, serviceDefault, explicit } = ServerLoginTypes;
const { performLoginSuccess, performLoginError, performLogoutSuccess, performLogoutError } = ServerActions;
const { checkSessionSuccess, checkSessionError, fetchStatusSuccess, fetchStatusError } = ServerActions;

async function startRecorder() {
  const demo = await startDemo({ recorders: ['northGate'] });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  return { demo, northGate: new KZWEB2.Server(service, 'North Gate', '1') };
}

const loggedIn = { id: performLoginSuccess.id };
const refused = (status?: { errorCode: number }) => ({ id: performLoginError.id, payload: { status } });

test.each([
  { title: 'its own credentials', type: explicit, outcome: loggedIn, session: '0x1f', requests: 1 },
  { title: 'the default ones', type: serviceDefault, outcome: loggedIn, session: '0x1f', requests: 1 },
  {
    title: 'a wrong password',
    type: explicit,
    password: 'guess',
    outcome: refused({ errorCode: KZWEB2.serverLoginError.invalidCredentials }),
    session: '1',
    requests: 1,
  },
  {
    title: 'stored ones it lacks',
    type: auto,
    outcome: refused({ errorCode: 0 }),
    session: '1',
    requests: 0,
  },
  { title: 'none at all', type: none, outcome: loggedIn, session: '1', requests: 0 },
  { title: 'a type never chosen', type: notSet, outcome: refused(), session: '1', requests: 0 },
])(
  'a log-in to a recorder with $title',
  async ({ type, password = 'pä ss&1', outcome, session, requests }) => {
    const { demo, northGate } = await startRecorder();

    const answered = nextAction(performLoginSuccess, performLoginError);
    ServerActions.performLogin(northGate, type, 'operator', password);

    expect(await answered).toMatchObject({ payload: { server: northGate, loginType: type }, ...outcome });
    expect(northGate.sessionId).toBe(session);
    expect(await demo.requests(KZWEB2.urls.login)).toHaveLength(requests);
  },
);

test.each([
  { title: 'confirmed', type: explicit, outcome: performLogoutSuccess.id, requests: 1 },
  { title: 'answered oddly', type: explicit, status: 204, outcome: performLogoutError.id, requests: 1 },
  { title: 'refused', type: auto, status: 401, outcome: performLogoutError.id, requests: 1 },
  { title: 'not needed', type: none, outcome: performLogoutSuccess.id, requests: 0 },
  { title: 'of a type never chosen', type: notSet, outcome: performLogoutError.id, requests: 0 },
])('a log-out that is $title', async ({ type, status = 200, outcome, requests }) => {
  const { demo, northGate } = await startRecorder();
  northGate.sessionId = '0x1f';
  await demo.answer(KZWEB2.urls.logout, { status });

  const answered = nextAction(performLogoutSuccess, performLogoutError);
  ServerActions.performLogout(northGate, type);
  northGate.sessionId = northGate.id; // as the stores do while the action is dispatched

  expect(await answered).toEqual({ id: outcome, payload: northGate });
  const seen = await demo.requests(KZWEB2.urls.logout);
  expect(seen.map(({ query }) => query)).toEqual(Array(requests).fill([['s', '0x1f']]));
});

test('a log-in that succeeds only after the log-out leaves no session open', async () => {
  const { demo, northGate } = await startRecorder();
  await demo.hold(KZWEB2.urls.login);
  ServerActions.performLogin(northGate, explicit, 'operator', 'pä ss&1');
  await expect.poll(() => demo.requests(KZWEB2.urls.login)).toHaveLength(1);
  ServerActions.performLogout(northGate, none);

  const answered = nextAction(performLoginSuccess, performLoginError);
  await demo.release(KZWEB2.urls.login);

  expect((await answered).id).toBe(performLoginError.id);
  expect(northGate.isLoggedIn()).toBe(false);
  await expect.poll(() => demo.requests(KZWEB2.urls.logout)).toMatchObject([{ query: [['s', '0x1f']] }]);
});

test('a log-out proves the log-in to the web service itself', async () => {
  const demo = await startDemo({ recorders: ['northGate'], serviceLogin: 'qdm' });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  await answerOf((callback) => service.version(callback));
  await answerOf((callback) => service.auth.getType(callback));
  await answerOf((callback) => service.auth.authenticate(callback, 'operator', 'pä ss&1'));
  const northGate = new KZWEB2.Server(service, 'North Gate', '1');
  await answerOf<unknown[]>((callback) => northGate.login(callback, 'operator', 'pä ss&1'));

  const answered = nextAction(performLogoutSuccess, performLogoutError);
  ServerActions.performLogout(northGate, explicit);
  expect((await answered).id).toBe(performLogoutSuccess.id);
});

test.each([
  { title: 'still holds', outcome: checkSessionSuccess.id, told: { status: true } },
  {
    title: 'has ended',
    ended: true,
    outcome: checkSessionError.id,
    told: { status: false, isLost: true },
  },
  {
    title: 'cannot be checked',
    fault: 'drop',
    outcome: checkSessionError.id,
    told: { status: false, isLost: false },
  },
] as const)('a session that $title is reported as such', async ({ ended, fault, outcome, told }) => {
  const { demo, northGate } = await startRecorder();
  await answerOf<unknown[]>((callback) => northGate.login(callback, 'operator', 'pä ss&1'));
  if (ended) await demo.endSession(northGate.sessionId);
  if (fault) await demo.answer(KZWEB2.urls.login, { fault });

  const answered = nextAction(checkSessionSuccess, checkSessionError);
  ServerActions.checkSession(northGate);
  expect(await answered).toEqual({ id: outcome, payload: { server: northGate, ...told } });
});

test('a session is checked by one question at a time, and anew where its web service has moved', async () => {
  const { demo, northGate } = await startRecorder();
  const elsewhere = await startDemo({ recorders: ['northGate'] });
  await demo.hold(KZWEB2.urls.login);
  for (const url of [demo.url, demo.url, elsewhere.url]) {
    northGate.service.setUrl(url);
    ServerActions.checkSession(northGate);
  }
  await nextAction(checkSessionSuccess, checkSessionError);
  await expect.poll(() => demo.requests(KZWEB2.urls.login)).toHaveLength(1);
  expect(await elsewhere.requests(KZWEB2.urls.login)).toHaveLength(1);
});

test('a status is asked for each item once, also where a camera and a trigger share an id', async () => {
  const { demo, northGate } = await startRecorder();
  const [camera, again] = [new KZWEB2.Camera(northGate, 3), new KZWEB2.Camera(northGate, 3)];
  const items = [camera, again, new KZWEB2.Trigger(northGate, 3), northGate];

  const answered = nextAction(fetchStatusSuccess, fetchStatusError);
  fetchStatus(northGate, items);
  await answered;
  const [request] = await demo.requests(KZWEB2.urls.status);
  expect(request?.query).toEqual([
    ['camera', '3'],
    ['trigger', '3'],
    ['s', '1'],
  ]);
});

test('what a recorder tells of a camera stays, whatever it answers to older questions and to those about triggers', async () => {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example/'), 'Gate', '1');
  const camera = new KZWEB2.Camera(server, 3);
  const answers: ((motion?: boolean) => void)[] = [];
  vi.spyOn(server, 'getStatus').mockImplementation((callback) => {
    answers.push((motion) => {
      const cameras = motion === undefined ? [] : [new KZWEB2.StatusCameraItem(camera, motion)];
      callback(new KZWEB2.ResponseStatus(true), new KZWEB2.Status(server, cameras));
    });
  });
  const [askFirst, askAgain] = [[camera], [camera, new KZWEB2.Trigger(server, 3)]];
  for (const items of [askFirst, askAgain, [new KZWEB2.Trigger(server, 4)]]) void fetchStatus(server, items);
  const [answerFirst, answerAgain, answerTrigger] = answers;
  const hasMotion = () => CameraStore.getStatus(new Camera(camera))?.motion;

  answerAgain?.(true);
  await nextTurn();
  expect(hasMotion()).toBe(true);
  answerFirst?.(false);
  await nextTurn();
  expect(hasMotion()).toBe(true);
  answerTrigger?.();
  await nextTurn();
  expect(hasMotion()).toBe(true);
});

test('what a recorder answers after it was switched off is not listed', async () => {
  const { demo, northGate } = await startRecorder();
  await answerOf<unknown[]>((callback) => northGate.login(callback, 'operator', 'pä ss&1'));
  await demo.hold(KZWEB2.urls.getCameraList);
  ServerActions.enableServer(northGate);
  ServerActions.fetchCameras(northGate);
  ServerActions.disableServer(northGate);

  await demo.release(KZWEB2.urls.getCameraList);
  const answered = nextAction(ServerActions.fetchAudioDevicesSuccess);
  ServerActions.fetchAudioDevices(northGate); // answered last
  await answered;
  expect(CameraStore.getAllSourceCameras()).toEqual([]);
});

test('a log-in that needs no answer does not count either once the recorder is switched off', async () => {
  const { northGate } = await startRecorder();
  const told = nextAction(performLoginSuccess, performLogoutSuccess);
  ServerActions.performLogin(northGate, none);
  ServerActions.disableServer(northGate);
  ServerActions.performLogout(northGate, none);
  expect((await told).id).toBe(performLogoutSuccess.id);
});

test('the cameras of a recorder arrive with those that are hidden, and a refusal is told', async () => {
  const { demo, northGate } = await startRecorder();
  const { fetchCamerasSuccess, fetchCamerasError } = ServerActions;

  const refusal = nextAction(fetchCamerasSuccess, fetchCamerasError);
  ServerActions.fetchCameras(northGate);
  expect(await refusal).toEqual({ id: fetchCamerasError.id, payload: northGate });

  const login = nextAction(performLoginSuccess);
  ServerActions.performLogin(northGate, explicit, 'operator', 'pä ss&1');
  await login;
  const fetched = nextAction(fetchCamerasSuccess, fetchCamerasError);
  ServerActions.fetchCameras(northGate);
  expect(await fetched).toMatchObject({
    id: fetchCamerasSuccess.id,
    payload: { server: northGate, cameras: [{ name: 'Front door' }, { name: 'Back door' }] },
  });
  const [request] = (await demo.requests(KZWEB2.urls.getCameraList)).slice(-1);
  expect(request?.query).toContainEqual(['showAll', '1']);
});

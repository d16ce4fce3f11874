import { expect, test } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import { nextAction } from '../../../../test/browser/nextAction';
import * as KZWEB2 from '../../api-v2';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import ServerActions from './ServerActions';

const { notSet, none, auto, serviceDefault, explicit } = ServerLoginTypes;
const { performLoginSuccess, performLoginError, performLogoutSuccess, performLogoutError } = ServerActions;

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

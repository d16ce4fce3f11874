/*
 * Checks the cases in which a session that is lost, or seems to be, must not set off a log-in or a
 * search for the web service, and a few in which one try has to be enough. Some tests steer the
 * demo's answers; others keep a callback back with a spy and call it later, to place a late answer
 * at an exact moment. As most of them prove that something does not happen, calmDown has to come
 * before the requests are read.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import {
  failCheck,
  getLiveSpeed,
  getStates,
  goOnline,
  LOGIN,
  logInsOf,
  pauseAndResume,
} from '../../../../../test/browser/lostConnections';
import { nextAction } from '../../../../../test/browser/nextAction';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { PageTypes } from '../../libs/PageTypes';
import { UxConstants } from '../../libs/UxConstants';
import { getServiceStatus } from '../../stores/aggregators/Service';
import ServiceStore from '../../stores/ServiceStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';

const HOUR = 60 * 60_000;
const { keepAlive } = UxConstants.interval;

describe('a lost session', () => {
  test('is not looked for in the time that a web service names, since the device may have another', async () => {
    // Taken before the spy is set, which would otherwise call itself.
    const { now } = Date;
    // Two hours ahead of the real time, so that a moment an hour from now, as the web service
    // counts, looks past on this device.
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 2 * HOUR);
    onTestFinished(() => clock.mockRestore());
    const { takeRequests } = await connectSite({ serviceLogin: 'qdm' });
    // Listens before the clock moves, or the action could be missed.
    const checked = nextAction(ServerActions.checkSessionSuccess);
    vi.advanceTimersByTime(keepAlive);
    await checked;
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
  });

  test('that came with a cookie is not replaced by an empty one', async () => {
    const { demo, service, takeRequests } = await connectSite({ serviceLogin: 'qdm' });
    const userData = ServiceStore.getUserData(service);
    if (!userData) throw new Error('A web service that is in use was expected.');
    const stored = vi.spyOn(ServiceStore, 'getUserData');
    // Replaces just the name and password that the store hands out. The session itself came with
    // the log-in before and isn't touched.
    stored.mockReturnValue({ ...userData, authUsername: '', authPassword: '' });
    onTestFinished(() => stored.mockRestore());
    await demo.endSessions();
    await failCheck();
    // The loss has to end as an error of the web service, without a log-in being sent.
    await expect.poll(() => getServiceStatus(service)).toBe(ServiceConnectionState.error);
    expect(logInsOf(await takeRequests())).toEqual([]);
  });

  test.each([
    { errorText: 'Login failed.', state: ConnectionTypes.invalidCredentials },
    { errorText: 'Invalid user name or password.', state: ConnectionTypes.loginRefused },
  ])(
    'is not renewed with credentials that the web service keeps, once they were refused with "$errorText"',
    async ({ errorText, state }) => {
      const { demo } = await connectSite({ recorders: ['oldMill'] }, { useCredentials: false });
      await demo.answer({ path: 'login.web', method: 'POST' }, { body: { success: false, errorText } });
      await demo.endSessions();
      await failCheck();
      await expect.poll(getStates).toEqual([state]);
      // The return of the network and a change of page are two occasions for another try. The list
      // below may still hold the one log-in that was refused.
      goOnline();
      ApplicationActions.changePage(PageTypes.doors);
      await calmDown();
      expect(logInsOf((await demo.requests()).map(({ method, path }) => `${method} ${path}`))).toEqual([
        LOGIN,
      ]);
    },
  );

  test('is left alone, as is its video, while the recorder says nothing of it', async () => {
    const { demo, takeRequests } = await connectSite();
    const onHold = vi.fn();
    // Listens before the check fails, so that even a short hold would be noticed. listenTo returns
    // the function that ends it.
    onTestFinished(appFlux.listenTo(ServiceActions.setRefreshing, onHold));
    // A 503 tells nothing about the session, unlike an answer that it has ended, so there is no
    // ground for a new log-in.
    await demo.answer({ path: 'login.web', method: 'GET' }, { status: 503 });
    await failCheck();
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
    // The speed of 1 shows that the video plays on, although the state speaks of errors.
    expect([getStates(), getLiveSpeed()]).toEqual([[ConnectionTypes.connectedWithErrors], 1]);
    expect(onHold).not.toHaveBeenCalled();
  });

  test('has nobody look for the web service where its recorder alone is silent', async () => {
    const { demo, takeRequests } = await connectSite({ recorders: ['northGate', 'warehouse'] });
    await demo.answer({ path: '*', recorder: 12 }, { fault: 'drop' });
    await failCheck();
    await calmDown();
    expect(await takeRequests()).toContain('GET version.web'); // nobody knows that yet
    // The requests of this second round are taken but not judged. From the third on, nobody may
    // ask for version.web any more.
    await failCheck();
    await calmDown();
    await takeRequests();
    await failCheck();
    await calmDown();
    expect(await takeRequests()).not.toContain('GET version.web');
  });

  test('has the web service looked for once nobody there answers, though another recorder is asked for nothing', async () => {
    const { demo } = await connectSite({ recorders: ['northGate', 'warehouse'] });
    // Once refused, recorder 12 is asked for nothing more and can't tell whether the web service
    // is there. That leaves recorder 1.
    await demo.refuseLogins('12', 403);
    await demo.endSessions();
    await failCheck();
    await expect.poll(getStates).toEqual([ConnectionTypes.connected, ConnectionTypes.invalidCredentials]);
    await demo.answer({ path: '*', recorder: 1 }, { fault: 'drop' });
    // Two rounds in which recorder 1 alone is silent, so that the application has learnt this
    // before the whole site goes.
    for (let minute = 0; minute < 2; minute += 1) {
      await failCheck();
      await calmDown();
    }
    await demo.setOffline(true);
    for (let minute = 0; minute < 2; minute += 1) await failCheck();
    await expect.poll(() => getStates()[0]).toBe(ConnectionTypes.connectionFailed);
  });

  test('is no news once it has been replaced', async () => {
    const site = await connectSite();
    const gate = serverNamed('North Gate');
    // Swallows the first call and keeps its callback in mock.calls. Later calls reach the real
    // method, so the refresh works as usual.
    const check = vi.spyOn(gate, 'checkSession').mockImplementationOnce(() => undefined);
    const notify = vi.spyOn(gate, 'notifyUse').mockImplementationOnce(() => undefined);
    ServerActions.checkSession(gate);
    ServerActions.performKeepAlive(gate);
    await pauseAndResume(site);
    await calmDown();

    // Both answers belong to the session before the pause and arrive after its replacement. The
    // one LOGIN expected is that of the resume.
    for (const { mock } of [check, notify]) mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(false));
    await calmDown();
    expect(logInsOf(await site.takeRequests())).toEqual([LOGIN]);
    expect(getStates()).toEqual([ConnectionTypes.connected]);
  });

  test('is no news when its replacement is answered in the same moment', async () => {
    const { takeRequests } = await connectSite();
    const gate = serverNamed('North Gate');
    const check = vi.spyOn(gate, 'checkSession').mockImplementationOnce(() => undefined);
    // The refresh's log-in is held back here and sends no request, so a LOGIN in the list at the
    // end would be a second one.
    const login = vi.spyOn(gate, 'login').mockImplementationOnce(() => undefined);
    ServerActions.checkSession(gate);
    goOnline();
    await expect.poll(() => login.mock.calls).toHaveLength(1);

    // Nothing is awaited between the two calls: the news of the loss is still being handled when
    // the new log-in succeeds.
    check.mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(false));
    login.mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(true), gate);
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
  });

  test('is no news either when the web service refuses what was sent before its new log-in', async () => {
    const { service, takeRequests } = await connectSite({ serviceLogin: 'qdm' });
    const { auth } = service;
    const { token } = auth;
    // The token is changed for this one call and put back in the same turn, so whatever
    // onUnauthorized leaves for later finds the log-in in place again.
    auth.token = '';
    auth.onUnauthorized?.();
    auth.token = token;
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([]);
  });
});

/*
 * Takes the network away from a recorder or a web service, wholly or for single calls, and checks
 * that the connection comes back without harm from what fails late. Outages are played by the
 * demo, which goes offline or answers with errors. Late failures are played by spies that swallow
 * one call and keep its callback, which the test then calls at the moment it wants. Between the
 * steps the tests wait for states or requests, because the order of failure and new attempt is
 * what they are about.
 */
import { describe, expect, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { calmDown, connectSite, nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import {
  EXTERNAL_LOGIN,
  failCheck,
  getLiveSpeed,
  getStates,
  goOnline,
  LOGIN,
  logInsOf,
  pauseAndResume,
} from '../../../../../test/browser/lostConnections';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { PageTypes } from '../../libs/PageTypes';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServiceStatus } from '../../stores/aggregators/Service';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';

describe('a dead spot', () => {
  test.each([
    { on: 'a phone', noticedBy: 'its next check', notice: failCheck },
    {
      on: 'a desktop browser',
      noticedBy: 'any call that fails',
      // Without the phone shell the application takes itself to be in a desktop browser, where an
      // ordinary call, here the one for the cameras, has to reveal the loss.
      notice: async () => {
        window.phoneShell = undefined;
        ServerActions.fetchCameras(serverNamed('Old Mill'));
      },
    },
  ])(
    'costs a recorder its connection on $on, noticed by $noticedBy, and the return of the network brings it back',
    async ({ notice }) => {
      const site = await connectSite({ recorders: ['oldMill'] }, { useCredentials: false });
      await site.demo.setOffline(true);
      await notice();
      await expect.poll(getStates).toEqual([ConnectionTypes.connectionFailed]);
      // Gives a wrong recovery time to show up before the network is really back.
      await calmDown();
      expect(getLiveSpeed()).toBe(1);

      await site.demo.setOffline(false);
      goOnline();
      await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
    },
  );

  test.each([
    { serviceLogin: 'none', logIns: [LOGIN] },
    { serviceLogin: 'qdm', logIns: [EXTERNAL_LOGIN, LOGIN] },
  ] as const)(
    'that ends during the refresh after a pause is followed by another one ($serviceLogin)',
    async ({ serviceLogin, logIns }) => {
      const site = await connectSite({ serviceLogin });
      // The refresh after the pause meets the 503 and cannot succeed by itself. The second reply
      // is there for the refresh that the network event asks for.
      await site.demo.answer('version.web', { status: 503 }, { body: { version: '24.9.0.0' } });
      await pauseAndResume(site);
      goOnline();
      await calmDown();
      // One round of log-ins is expected from both refreshes together: with an external log-in,
      // that of the web service comes before that of the recorder.
      expect(logInsOf(await site.takeRequests())).toEqual(logIns);
    },
  );

  test('leaves a recorder connected whose earlier log-in fails only after the next one', async () => {
    await connectSite();
    const gate = serverNamed('North Gate');
    // Swallows only the first log-in, whose callback stays in the spy's records. Later calls reach
    // the real method again, so the log-in after the network event goes through.
    const login = vi.spyOn(gate, 'login').mockImplementationOnce(() => undefined);
    ServerActions.performLogin(gate, ServerLoginTypes.explicit);
    goOnline();
    await calmDown();

    // The first log-in fails only now, when the second has already connected the recorder. Its
    // outcome is outdated and must not change the state.
    login.mock.calls[0]?.[0]?.(new KZWEB2.ResponseStatus(false), gate);
    await nextTurn();
    expect(getStates()).toEqual([ConnectionTypes.connected]);
  });

  test('costs no list whose call fails only after the next log-in, and has it asked for once', async () => {
    const { demo } = await connectSite();
    const gate = serverNamed('North Gate');
    const getCameras = vi.spyOn(gate, 'getCameras').mockImplementationOnce(() => undefined);
    ServerActions.fetchCameras(gate);
    goOnline();
    // The late failure has to come after the refresh, or it would be an ordinary one.
    await expect.poll(() => APIFetchStore.isRefreshing()).toBe(false);

    await demo.answer('cameralist.web', { status: 500 });
    getCameras.mock.calls[0]?.[0](new KZWEB2.ResponseStatus(false));
    await expect.poll(() => demo.requests('cameralist.web')).toHaveLength(1);
    await calmDown();
    // The count takes in the swallowed call and the one that reached the demo. A third would mean
    // that the failed list is asked for over and over.
    expect(getCameras).toHaveBeenCalledTimes(2);
  });

  test('that has cost a web service its resource key leaves no recorder without views', async () => {
    await connectSite();
    const demo = await startDemo();
    // The held answer keeps the start of the service open until the resource key can be had again.
    // The key is released first, so whatever is asked after the service info gets a real reply.
    await demo.hold('serviceinfo.web');
    await demo.answer('resourcekey.web', { status: 503 });
    addService(demo.url);
    await expect.poll(() => demo.requests('serviceinfo.web')).toHaveLength(1);
    await demo.release('resourcekey.web');
    await demo.release('serviceinfo.web');
    await expect.poll(() => demo.requests('viewlist.web')).toHaveLength(1);
  });

  test('that ends unannounced is over as soon as the user opens another page', async () => {
    const { demo } = await connectSite();
    await demo.setOffline(true);
    await failCheck();
    await calmDown();
    // The old session is gone when the network returns, so the recorder needs a new log-in. No
    // network event is raised, which leaves the page change as the only sign.
    await demo.endSessions();
    await demo.setOffline(false);
    ApplicationActions.changePage(PageTypes.doors);
    await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
  });

  test('keeps a web service away, and what fails late from then does not spoil the next attempt', async () => {
    const site = await connectSite();
    const other = await startDemo();
    await other.answer('version.web', { status: 503 });
    const service = addService(other.url);
    await expect.poll(() => getServiceStatus(service)).toBe('error');
    await calmDown();
    await other.release('version.web');
    // The user's attempt hangs from here on: its callback is kept, and the next authentication
    // runs for real.
    const earlier = vi.spyOn(service.auth, 'authenticate').mockImplementationOnce(() => undefined);
    ServiceActions.performExternalAuthLogin({ service, username: 'operator', password: 'late' });

    await pauseAndResume(site);
    earlier.mock.calls[0]?.[0](new KZWEB2.ResponseStatus(false));
    await expect.poll(() => getServiceStatus(service)).toBe('connected');
    await calmDown();
    // Being connected is not enough: the late failure must not have marked a call of the service
    // as failed either.
    expect(Object.values(APIFetchStore.getAPIFetchStates(service) ?? {})).not.toContain('error');
  });

  test('that a web service has been in since the start ends without any event, also when it comes back in spells', async () => {
    await connectSite();
    const other = await startDemo();
    await other.setOffline(true);
    const service = addService(other.url);
    await expect.poll(() => getServiceStatus(service)).toBe('error');
    // The network comes back in part only: the service can be reached, but its list still fails.
    await other.answer('serverlist.web', { status: 503 });
    await other.setOffline(false);
    ApplicationActions.changePage(PageTypes.doors);
    // Waiting for the request makes sure that the new attempt got as far as the list, so the error
    // below is not just the one from the start.
    await expect.poll(() => other.requests('serverlist.web')).not.toEqual([]);
    await expect.poll(() => getServiceStatus(service)).toBe('error');
    await other.release('serverlist.web');
    // No event follows the release, so the next attempt has to come by itself, and the timeout
    // leaves it room.
    await expect.poll(() => getServiceStatus(service), { timeout: 50_000 }).toBe('connected');
  });
});

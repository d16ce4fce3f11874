/*
 * Pauses and resumes the application and checks which requests follow, in which order, and when
 * the video goes on. The demo plays the web service and its recorders, and can keep answers back,
 * end sessions or answer as a stranger. Requests are collected until they are taken, so each look
 * covers what was sent since the last one. Several tests let all settle before they look, because
 * a log-in too many might otherwise come just after it.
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
  type Site,
  watchVideo,
} from '../../../../../test/browser/lostConnections';
import { nextAction } from '../../../../../test/browser/nextAction';
import { watchLog } from '../../../../../test/browser/watchLog';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { UxConstants } from '../../libs/UxConstants';
import APIFetchStore from '../../stores/APIFetchStore';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import StartupStore from '../../stores/StartupStore';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { getServerKey } from '../../types/StoreUtils';

const { keepAlive } = UxConstants.interval;

describe('a pause', () => {
  test('holds the video until every recorder has a new log-in, and brings up nothing a second time', async () => {
    const site = await connectSite({ recorders: ['warehouse', 'northGate'] });
    const { phone, demo, takeRequests, countSteps } = site;
    // The name is that of the logger in keepConnected, which notes why a refresh begins.
    const readLog = await watchLog('Restore');
    watchVideo();
    PanelActions.setPlaybackSpeed('editView', 4);
    const getSpeeds = () => [getLiveSpeed(), PanelStore.getPlaybackSpeed('editView')];

    phone.pause();
    goOnline();
    // The pause is acted upon in a later turn, not during the dispatch that tells of it.
    await nextTurn();
    expect(getSpeeds()).toEqual([0, 0]);
    // Set while the video is held: it must not start it, but has to replace the 4 when the hold
    // ends.
    PanelActions.setPlaybackSpeed('editView', 2);
    // Coming online in the middle of a pause starts nothing, so neither a timer nor a step may be
    // left.
    expect([vi.getTimerCount(), countSteps()]).toEqual([0, 0]);

    // The old sessions can't be used any more, so being connected later on proves that there were
    // new log-ins.
    await demo.endSessions();
    await demo.hold('login.web');
    phone.resume();
    const getLogIns = async () =>
      (await demo.requests('login.web')).filter(({ method }) => method === 'POST');
    // Both log-ins of the first round are on their way and held. Only now can the network change
    // in the middle of it.
    await expect.poll(getLogIns).toHaveLength(2);
    await demo.hold('version.web'); // a log-in that is still under way would do for both rounds
    goOnline();
    await demo.release('login.web');
    await expect.poll(getStates).toEqual([ConnectionTypes.connected, ConnectionTypes.connected]);
    // Both recorders are connected from the first round, yet the second still waits for its
    // address check, so the video has to stay held.
    expect(getLiveSpeed()).toBe(0);

    await demo.release('version.web');
    await calmDown();
    expect(getSpeeds()).toEqual([1, 2]);
    expect(getStates()).toEqual([ConnectionTypes.connected, ConnectionTypes.connected]);
    // Leaves out the checks and lists that a refresh may ask for. Whatever else remains besides
    // log-ins would have been brought up a second time.
    const others = (await takeRequests()).filter(
      (line) => !/verify|notify|resourcekey|version|addresses|serviceinfo|serverlist/.test(line),
    );
    // Two recorders in two rounds make four.
    expect(others).toEqual([LOGIN, LOGIN, LOGIN, LOGIN]); // the network may be another one since the first of them
    const { name } = site.service;
    // The change of network during the pause has left no line. The one after it has, and its
    // refresh is noted only when the first is complete.
    expect(await readLog()).toEqual([
      `refresh due to app resume ${name}`,
      `refresh complete ${name}`,
      `refresh due to network state change ${name}`,
      `refresh complete ${name}`,
    ]);
  });

  test.each([
    { when: 'all is well', prepare: (_: Site) => undefined },
    { when: 'the log-out is still on its way', prepare: ({ demo }: Site) => demo.hold('auth.web/logout') },
    {
      when: 'another call has failed',
      // A failed call makes the steps of the start leave themselves out, so the refresh has to
      // bring steps of its own for this log-in.
      prepare: ({ service }: Site) => ServiceActions.fetchAddressesError(service),
    },
  ])('is followed by one log-in to the web service before all else, when $when', async ({ prepare }) => {
    const site = await connectSite({ serviceLogin: 'qdm' });
    await prepare(site);
    const onFailure = vi.fn();
    const { checkSessionError, performKeepAliveError, performLoginError } = ServerActions;
    const failures = [checkSessionError, performKeepAliveError, performLoginError];
    // Not awaited: it is settled by the first of these failures, if there is one, while the test
    // goes on.
    nextAction(...failures, ServiceActions.fetchResourceKeyError).then(onFailure);

    await pauseAndResume(site);
    await calmDown();
    // The log-out belongs to the pause and may arrive at different moments, so it would blur the
    // order.
    const requests = (await site.takeRequests()).filter((line) => !line.endsWith('logout'));
    // The address is checked before the password is sent, and the recorder comes after both.
    expect(requests.slice(0, 2)).toEqual(['GET version.web', EXTERNAL_LOGIN]);
    expect(logInsOf(requests)).toEqual([EXTERNAL_LOGIN, LOGIN]);
    expect(onFailure).not.toHaveBeenCalled();
  });

  test('leaves the log-in to the web service alone in a desktop browser', async () => {
    const site = await connectSite({ serviceLogin: 'qdm' });
    // Without the shell the application takes itself to be in a desktop browser, where a pause
    // doesn't end the log-in to the web service. So only the recorder gets a new one.
    window.phoneShell = undefined;
    await pauseAndResume(site);
    await calmDown();
    expect(logInsOf(await site.takeRequests())).toEqual([LOGIN]);
  });

  test('sends no password to a stranger who holds the address in another network', async () => {
    const site = await connectSite({ serviceLogin: 'qdm' });
    const { demo, takeRequests } = site;
    // Every request is now answered, but by something that isn't the web service: an answer alone
    // must not do as proof.
    await demo.answer('*', { body: '<title>Router</title>' });
    await pauseAndResume(site);
    await calmDown();
    // The refresh has failed, and the video is still let go rather than held until the web service
    // is back.
    expect(getLiveSpeed()).toBe(1);
    await failCheck();
    await calmDown();
    // Also after a further failed check, neither the web service nor the recorder has been sent a
    // log-in, as both wait for a confirmed address.
    expect(logInsOf(await takeRequests())).toEqual([]);

    await demo.release('*');
    // No event tells that the web service is back. One interval has to be enough for the next
    // check to start a refresh, with the log-in to the web service first again.
    vi.advanceTimersByTime(keepAlive);
    await expect.poll(getStates).toEqual([ConnectionTypes.connected]);
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([EXTERNAL_LOGIN, LOGIN]);
  });
});

test('after a pause, a silent web service holds up neither the video nor the log-ins of another one', async () => {
  const site = await connectSite();
  const other = await startDemo();
  addService(other.url);
  // Both recorders have to be through their start, or the pause would meet one that is still being
  // brought up.
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(2);
  const getWaiting = () =>
    ServerStore.getServers().filter((server) => APIFetchStore.isRefreshing(getServerKey(server)));
  await other.hold('version.web');
  await pauseAndResume(site);
  // Only the recorder of the silent web service is still waiting; that of the other one is done.
  await expect.poll(getWaiting).toEqual([serverNamed('Harbour Depot')]);
  expect(logInsOf(await site.takeRequests())).toEqual([LOGIN]);
  // Shows that the silent one was asked as well and is really being waited for.
  expect(await other.requests('version.web')).not.toEqual([]);

  await other.release('version.web');
  await expect.poll(getWaiting).toEqual([]);
});

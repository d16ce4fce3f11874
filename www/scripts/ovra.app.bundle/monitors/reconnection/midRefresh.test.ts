/*
 * Changes something while a refresh is still under way and checks what comes out of it. The tests
 * connect a demo site, keep one of its answers back so that the refresh stands at a known point,
 * act as the user or the phone would, and mostly release the answer and let all settle. They then
 * judge by the log-ins that reached the demo, by the recorder states and by what is played. An
 * answer has to be held before the refresh that needs it begins, or the log-ins would be through
 * already.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { calmDown, connectSite } from '../../../../../test/browser/connectedSite';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import {
  EXTERNAL_LOGIN,
  getLiveSpeed,
  getStates,
  goOnline,
  LOGIN,
  logInsOf,
  pauseAndResume,
  startSlowRefresh,
  watchVideo,
} from '../../../../../test/browser/lostConnections';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import { forgetProof } from '../../actions/proofs';
import ServerActions from '../../actions/ServerActions';
import { appFlux } from '../../libs/appFlux';
import { AudioPlaybackController } from '../../libs/audio/AudioPlaybackController';
import { PageTypes } from '../../libs/PageTypes';
import { ConnectionTypes } from '../../types/ConnectionTypes';
import { PanelAudioManager } from '../../utils/managers/PanelAudioManager';

describe('in the middle of a refresh', () => {
  test('a pause keeps the speed, and the web service gets its log-in before any further recorder', async () => {
    const site = await connectSite({ recorders: ['warehouse', 'northGate'], serviceLogin: 'qdm' });
    watchVideo();
    // A speed other than 1 shows at the end that the refresh gives back the earlier speed, not
    // just normal playback.
    PanelActions.setPlaybackSpeed('live', 2);
    await startSlowRefresh(site);
    await pauseAndResume(site);
    await pauseAndResume(site);
    expect(getLiveSpeed()).toBe(0);
    await site.demo.release('login.web');
    await calmDown();
    // The first two belong to the round that was held up, one for each recorder. The pauses cost
    // the web service its log-in, so that comes next and the recorders follow. Two pauses add just
    // one further set of log-ins.
    expect(logInsOf(await site.takeRequests())).toEqual([LOGIN, LOGIN, EXTERNAL_LOGIN, LOGIN, LOGIN]);
    expect(getStates()).toEqual([ConnectionTypes.connected, ConnectionTypes.connected]);
    expect(getLiveSpeed()).toBe(2);
  });

  test('a user who falls idle keeps the video still, and gets it back afterwards', async () => {
    const site = await connectSite();
    watchVideo();
    await startSlowRefresh(site);
    // Two reasons now keep the video still. The end of the refresh takes away one of them, so the
    // speed stays 0 until the other is lifted too.
    PanelActions.holdPlayback(true);
    await site.demo.release('login.web');
    await calmDown();
    expect(getLiveSpeed()).toBe(0);
    PanelActions.holdPlayback(false);
    expect(getLiveSpeed()).toBe(1);
  });

  test('recorders that are switched off are not logged in to', async () => {
    const { demo, takeRequests } = await connectSite({ recorders: ['warehouse', 'northGate'] });
    // Log-ins wait until the address is confirmed, so holding this answer stops the refresh before
    // any of them has begun.
    await demo.hold('version.web');
    goOnline();
    // The refresh is planned with both recorders by now. Whether a step is still wanted is asked
    // when its turn comes, so the one of this recorder is dropped and one log-in remains.
    ServerActions.disableServer(serverNamed('Warehouse'));
    await demo.release('version.web');
    await calmDown();
    expect(logInsOf(await takeRequests())).toEqual([LOGIN]);
  });

  test('the end of the application leaves the video playing and no timer behind', async () => {
    const site = await connectSite();
    await startSlowRefresh(site);
    // Nothing is released here, so the refresh can't reach its own end: the speed has to come
    // back, and timers and steps have to go, through the unmounting alone.
    site.unmount();
    expect(getLiveSpeed()).toBe(1);
    expect([vi.getTimerCount(), site.countSteps()]).toEqual([0, 0]);
  });

  // Looks the recorder up at each call, so it may only be called once the site is connected. The
  // rows below therefore wrap it in a function, as they are built before any test runs.
  const microphone = (id: string) =>
    new KZWEB2.AudioDevice(serverNamed('North Gate'), id, '', true, true, false, undefined, 8000);
  test.each([
    { meanwhile: 'nothing', act: () => undefined, heard: '3' },
    {
      meanwhile: 'left the page',
      act: () => ApplicationActions.changePage(PageTypes.cameras),
      heard: undefined,
    },
    {
      meanwhile: 'chosen another device',
      // The choice falls in the silence and mustn't end it. It counts afterwards, when 4 is heard
      // instead of 3.
      act: () => PanelActions.setAudioInput({ id: 'live', audioDevice: microphone('4') }),
      heard: '4',
    },
  ])(
    'sound stands still, and that of $heard is heard when the user has done: $meanwhile',
    async ({ act, heard }) => {
      const site = await connectSite();
      const manager = new PanelAudioManager();
      // Runs after a failure as well, so that sound from one row can't be taken for that of the
      // next.
      onTestFinished(() => {
        manager.cleanup();
        AudioPlaybackController.stop();
      });
      // Undefined stands for silence: the device counts only while playback is active.
      const getHeard = () =>
        AudioPlaybackController.isActive()
          ? AudioPlaybackController.activeRequest?.source.device.id
          : undefined;
      ApplicationActions.setAcceptedEula(true);
      ApplicationActions.changePage(PageTypes.live);
      HostDeviceActions.audioPlaybackSupported(true);
      HostDeviceActions.audioPlaybackRequiresUserInteraction(false);
      PanelActions.setAudioInput({ id: 'live', audioDevice: microphone('3') });
      // Sound has to be heard before the refresh, or the silence expected during it would prove
      // nothing.
      await expect.poll(getHeard).toBe('3');

      await startSlowRefresh(site);
      await pauseAndResume(site);
      act();
      // Holds for every row, also for the one that has just chosen device 4.
      expect(getHeard()).toBeUndefined();
      await site.demo.release('login.web');
      // The row that expects silence needs this: its poll is content with the first look, so all
      // has to have settled before.
      await calmDown();
      await expect.poll(getHeard).toBe(heard);
    },
  );
});

test('log-ins to many recorders get through, though it has to be found out meanwhile who has the address', async () => {
  const { demo, service } = await connectSite({ recorders: Array(8).fill('northGate') });
  await demo.hold('login.web');
  goOnline();
  await expect.poll(() => demo.requests('login.web')).toHaveLength(4); // they hold all turns at the host
  // Four of the eight log-ins are on their way and the others still wait. Without the proof, those
  // need a search first, while the held ones occupy the host.
  forgetProof(service);
  await demo.release('login.web');
  // Were the search to queue behind log-ins that themselves wait for it, neither would end and
  // this would never be reached.
  await expect.poll(getStates).toEqual(Array(8).fill(ConnectionTypes.connected));
});

test('a log-in that waits until its web service is found goes on with the search that takes the place of the first', async () => {
  const { demo, service, takeRequests } = await connectSite({ recorders: ['warehouse', 'northGate'] });
  const [waiting, lost] = [serverNamed('North Gate'), serverNamed('Warehouse')];
  // Switched off first, so that switching it on later gives a log-in that has yet to begin and
  // must wait for the search.
  ServerActions.disableServer(waiting);
  await calmDown();
  await takeRequests();
  const onFailure = vi.fn();
  onTestFinished(appFlux.listenTo(ServerActions.performLoginError, onFailure));
  forgetProof(service);
  await demo.hold('version.web');
  ServerActions.enableServer(waiting);
  // The first search is now under way and held, with the log-in waiting for it.
  await expect.poll(() => demo.requests('version.web')).toHaveLength(1);
  // Doubt about the session of the other recorder starts a new search, seen by the second request.
  // The first one is given up for it, which mustn't count as a failure of the log-in that waits.
  ServerActions.checkSessionError(lost, false);
  await expect.poll(() => demo.requests('version.web')).toHaveLength(2);
  await demo.release('version.web');
  await calmDown();
  // Two recorders are in use and two log-ins are sent: the change of searches neither loses nor
  // repeats one.
  expect(logInsOf(await takeRequests())).toEqual([LOGIN, LOGIN]);
  expect(onFailure).not.toHaveBeenCalled();
});

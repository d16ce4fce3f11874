/*
 * Raises events one after another on a fake phone and checks which cameras its nine panels end up
 * with when all events call for the same view of twelve. connectSite must come first, as it makes
 * the links that raise looks up; raise then sends one event and moves the fake clock on until the
 * panels have settled. Name, id and slot in the view are one number per camera, so the strings
 * read as ids in panel order.
 */
import { range } from 'es-toolkit';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fakeScreen, startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { playLive } from '../../../../../test/browser/playLive';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import ServerActions from '../../actions/ServerActions';
import StartupActions from '../../actions/StartupActions';
import ViewActions from '../../actions/ViewActions';
import { PageTypes } from '../../libs/PageTypes';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import { EventDisplay } from './EventDisplay';

const { VideoMotion, SoftTrigger } = KZWEB2.EventMonitorLinkSourceTypes;
const { View } = KZWEB2.EventMonitorLinkTargetTypes;

beforeEach(() => {
  forgetRun();
  startFakePhone();
  fakeScreen(390, 844); // has nine panels
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.changePage(PageTypes.live);
  // The clock is faked before the display exists, so that its timers obey the test. Promises stay
  // real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance', 'Date'] });
  const display = new EventDisplay();
  onTestFinished(() => {
    display.stop();
    vi.useRealTimers();
  });
});

/** A recorder whose motion and triggers call for the view "Site" with its cameras 0 to 11. */
function connectSite() {
  const { server } = connectRecorder();
  const cameras = range(12).map((id) => new KZWEB2.Camera(server, id, 0, `${id}`, false, false, true));
  ServerActions.fetchCamerasSuccess(server, cameras);
  // Nine panels hold 0 to 8, so 9, 10 and 11 are left out unless an event brings them in.
  const items = range(12).map((id) => new KZWEB2.ViewSlotItem(id, server, KZWEB2.Camera, id));
  ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Site', null, items, 12)], []);
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true, true);
  profile.events = [VideoMotion, SoftTrigger].map((type) => {
    const source = new KZWEB2.EventMonitorLinkSource(server.sessionId, '1', type);
    const target = new KZWEB2.EventMonitorLinkTarget(server.sessionId, 'Site', View);
    // The type is the link's id too, by which raise finds it.
    return new KZWEB2.EventMonitorLink(server.service, profile, `${type}`, source, target, 1, false, 60);
  });
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  StartupActions.completeStartup();
  return { server, cameras };
}

/** Has something raise an event, and tells which cameras the panels show then. */
async function raise(id: number, type: number = VideoMotion): Promise<string> {
  const link = EventMonitoringStore.getLink(`${type}`) ?? null;
  const event = new KZWEB2.EventMonitorLinkEvent(link, `${id}`);
  EventMonitoringActions.addReceivedEvents({ events: [event], time: new Date() });
  for (const part of [0, 600, 600, 2000]) {
    vi.advanceTimersByTime(part);
    // Moving the clock runs timers only; these turns let chained promises go on before the next
    // step.
    for (let turn = 0; turn < 10; turn++) await Promise.resolve();
    playLive();
  }
  return listShown();
}

const listShown = () =>
  PanelStore.getCameras('live')
    .map(({ camera }) => camera.name)
    .join(' ');

// With 10, 3, 11, camera 10 goes in front and pushes 8 out, 3 has its panel, and 11 takes slot 8
// from 7, the last without an event. With 8, 10, slot 8 is needed, so slot 7 gives way. Once 0 to
// 8 have all raised events, 9 replaces 1, the first to do so.
test.each<{ what: string; raisers: (number | 'trigger')[]; shown: string }>([
  { what: 'has a panel anyway', raisers: [3], shown: '0 1 2 3 4 5 6 7 8' },
  { what: 'would be left out', raisers: [10], shown: '10 0 1 2 3 4 5 6 7' },
  { what: 'is the next one', raisers: [10, 3, 11], shown: '10 0 1 2 3 4 5 6 11' },
  { what: 'has just made way', raisers: [10, 8], shown: '10 0 1 2 3 4 5 6 8' },
  { what: 'finds the last panel needed', raisers: [8, 10], shown: '0 1 2 3 4 5 6 10 8' },
  { what: 'finds all panels needed', raisers: [1, 0, 2, 3, 4, 5, 6, 7, 8, 9], shown: '0 9 2 3 4 5 6 7 8' },
  { what: 'comes after a trigger', raisers: ['trigger', 10], shown: '0 1 2 3 4 5 6 7 10' },
  { what: 'comes before a trigger', raisers: [10, 'trigger'], shown: '10 0 1 2 3 4 5 6 7' },
])('the view of an event shows the camera that has raised it, which $what', async ({ raisers, shown }) => {
  connectSite();
  // The trigger also carries the number 10, but must not bring in camera 10.
  for (const raiser of raisers) await (raiser === 'trigger' ? raise(10, SoftTrigger) : raise(raiser));
  expect(listShown()).toBe(shown);
});

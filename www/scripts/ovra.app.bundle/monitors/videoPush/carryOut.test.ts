/*
 * Checks how long a pushed view is held back while a change of page would disturb the user. Each
 * test sets up a conversation or a log-in question, hands a view to `carryOut`, and moves a
 * stopped clock on to see which page is current. Each ends with the view shown, since `carryOut`
 * keeps its queue in the module and a delivery left there would hold up the next test.
 */
import { beforeEach, expect, test } from 'vitest';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import TapActions from '../../actions/TapActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { carryOut } from './carryOut';

beforeEach(() => {
  ApplicationActions.resetAllData();
  stopClock();
});

/** Lets so many milliseconds pass, and tells which page is there then. */
async function getPageAfter(milliseconds: number) {
  passTime(milliseconds);
  // The waits in `carryOut` are chains of promises, which a stopped clock doesn't advance, so they
  // get some turns to settle.
  for (let turn = 0; turn < 20; turn += 1) await Promise.resolve();
  return ApplicationStore.getCurrentPageInfo().pageId;
}

/** Somebody else sends a view while the user is on the live page. */
function receiveView({ server }: ReturnType<typeof connectRecorder>): void {
  const item = new KZWEB2.ViewSlotItem(0, server, KZWEB2.Camera, 0);
  const view = new KZWEB2.View('Gate', new KZWEB2.ViewFolder(0, '', 0), [item], 1);
  carryOut([new KZWEB2.VideoPushMessage(null, 'Gate', view)], () => true);
}

test('a view comes once whoever has answered at a door has had time to listen', async () => {
  const recorder = connectRecorder();
  ApplicationActions.changePage(PageTypes.live);
  const talk = (isActive: boolean) =>
    HostDeviceActions.audioCaptureActive({ device: recorder.audioDevice, isActive });
  talk(true);
  talk(false);
  receiveView(recorder);
  expect(await getPageAfter(20_000)).toBe(PageTypes.live);
  talk(true);
  expect(await getPageAfter(60_000)).toBe(PageTypes.live);
  talk(false);
  expect(await getPageAfter(20_000)).toBe(PageTypes.live);
  // By now 31 seconds have passed since the second talk ended; 20 were too few.
  expect(await getPageAfter(11_000)).toBe(PageTypes.videoPush);
});

test.each([
  { end: 'the user has logged in', isLeft: false },
  { end: 'a minute, where they have left it', isLeft: true },
])('a view comes to whoever is asked for the log-in to a door after $end', async ({ isLeft }) => {
  const recorder = connectRecorder();
  ApplicationActions.changePage(PageTypes.live);
  const device = new KZWEB2.SecurityIntegrationsDevice(recorder.server, '1');
  const item = new KZWEB2.SecurityIntegrationsDeviceSensor(device, '1');
  const tap = { item, action: KZWEB2.securityIntegrationsSensorAction.unlock };
  TapActions.beginTap(tap);
  TapActions.advanceTap(tap, 'asked');
  receiveView(recorder);
  expect(await getPageAfter(50_000)).toBe(PageTypes.live);
  if (!isLeft) TapActions.endTap(tap);
  // The wait counts from the arrival of the view: 50 + 11 seconds exceed the limit of 60. Once the
  // tap has ended, no further time has to pass.
  expect(await getPageAfter(isLeft ? 11_000 : 0)).toBe(PageTypes.videoPush);
});

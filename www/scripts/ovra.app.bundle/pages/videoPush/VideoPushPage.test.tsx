import { RendererContextWrapper } from '@brinmoor/renderer';
import { StrictMode } from 'react';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import StartupActions from '../../actions/StartupActions';
import TourActions from '../../actions/TourActions';
import { PageTypes } from '../../libs/PageTypes';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PageRouter } from '../../PageRouter';
import ApplicationStore from '../../stores/ApplicationStore';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { clearTheWay } from '../../utils/clearTheWay';
import { EventDisplay } from '../../utils/eventMonitoring/EventDisplay';

const id = 'videoPush';
const button = (name: string) => page.getByRole('button', { name, exact: true });
/** By its camera, also once its name tells that no picture has come. */
const panel = (camera: string) => page.getByRole('button', { name: new RegExp(`^${camera}(,|$)`) });

beforeEach(() => ApplicationActions.resetAllData());

/** Shows two cameras, with sound and a tour. */
async function openPage() {
  const recorder = connectRecorder();
  const { camera, audioDevice } = recorder;
  HostDeviceActions.audioPlaybackSupported(true);
  PanelActions.setLayout({ id, layout: LayoutTypes[1] });
  PanelActions.setCameras({ id, cameras: [0, 1].map((slot) => ({ slot, camera: camera(slot) })) });
  PanelActions.setAudioInput({ id, audioDevice });
  TourActions.setTour({ id, tour: new KZWEB2.Tour('Round'), itemId: 'Round' });
  ApplicationActions.changePage(PageTypes.videoPush);
  render(
    <StrictMode>
      <RendererContextWrapper playbackEngines={[]} onSelectSource={() => null}>
        <div style={{ position: 'fixed', inset: 0 }}>
          <PageRouter />
        </div>
      </RendererContextWrapper>
    </StrictMode>,
  );
  await expect.element(panel('Camera 0')).toBeVisible();
  return recorder;
}

test('the sound that was sent plays until the page is left', async () => {
  await openPage();
  expect(PanelStore.getAudioInput(id)).toBeDefined();
  ApplicationActions.changePage(PageTypes.live);
  await expect.poll(() => PanelStore.getAudioInput(id)).toBe(undefined);
  expect(PanelStore.getCameras(id)).toHaveLength(2);
});

test('whoever holds a panel can leave, and takes nothing along', async () => {
  await openPage();
  await finger.hold(panel('Camera 0').element());
  await expect.element(page.getByRole('dialog', { name: 'Camera 0' })).toBeVisible();
  const rows = page.getByRole('dialog').getByRole('button').elements();
  expect(rows.map(({ textContent }) => textContent)).toEqual([
    'Leave VideoPush',
    'Camera Details',
    'Full Screen',
    'Clear Panel',
    'Clear Audio',
    'Clear All',
    'Cancel',
  ]);
  await button('Leave VideoPush').click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);
  expect(ApplicationStore.getContextMenuDisplay()).toBe(false);
  expect(PanelStore.getCameras(id)).toEqual([]);
  expect(TourStore.getActiveTourId(id)).toBe(undefined);
});

test('a panel that is being dragged falls on nothing that has come meanwhile', async () => {
  await openPage();
  await expect.element(button('Move Camera 0')).toBeInTheDocument();
  const [from, to] = [middleOf(panel('Camera 0').element()), middleOf(panel('Camera 1').element())];
  await finger.slide(from, { x: from.x + 20, y: from.y });
  await finger.move(to);
  await expect.element(button('Back')).not.toBeInTheDocument();
  clearTheWay(id);
  await expect.element(button('Back')).toBeVisible();
  await finger.up();
  expect(PanelStore.getCameras(id).map(({ camera }) => camera.name)).toEqual(['Camera 0', 'Camera 1']);
});

/** Runs a profile that shows a camera as soon as something moves before it, and gives the way to have that happen. */
function watchMotion({ server }: ReturnType<typeof connectRecorder>, timeout = 0): (camera?: number) => void {
  const profile = new KZWEB2.EventMonitorProfile(server.service, 'Night', 0, '', true);
  const { EventMonitorLinkSourceTypes: sources, EventMonitorLinkTargetTypes: targets } = KZWEB2;
  const from = new KZWEB2.EventMonitorLinkSource(server.sessionId, '', sources.VideoMotion);
  const to = new KZWEB2.EventMonitorLinkTarget(server.sessionId, '', targets.Video);
  const link = new KZWEB2.EventMonitorLink(server.service, profile, 'motion', from, to, 0, false, timeout);
  profile.events = [link];
  EventMonitoringActions.fetchProfilesSuccess(server, [profile]);
  EventMonitoringActions.setActiveProfile(profile);
  return (camera = 5) => {
    const [known = link] = EventMonitoringStore.getActiveProfile()?.events ?? [];
    const event = new KZWEB2.EventMonitorLinkEvent(known, camera);
    EventMonitoringActions.addReceivedEvents({ events: [event], time: new Date() });
  };
}

/** Lets so many milliseconds pass, a second at a time, and tells where the user is then. */
async function getPageAfter(milliseconds: number): Promise<string> {
  for (let rest = milliseconds; rest >= 0; rest -= 1000) {
    passTime(Math.min(rest, 1000));
    for (let turn = 0; turn < 10; turn++) await Promise.resolve();
  }
  return ApplicationStore.getCurrentPageInfo().pageId;
}

test('an event that nobody would see here leads to the live page, but not from under whoever looks at what was sent', async () => {
  stopClock();
  const move = watchMotion(await openPage());
  move();
  expect(await getPageAfter(20_000)).toBe(PageTypes.videoPush);
  await finger.tap(panel('Camera 0').element());
  expect(await getPageAfter(20_000)).toBe(PageTypes.videoPush);
  expect(await getPageAfter(11_000)).toBe(PageTypes.live);

  // What they have seen there keeps nobody from looking at the next view.
  EventMonitoringActions.readEvents(EventMonitoringStore.getReceivedEvents().map(({ event }) => event));
  ApplicationActions.changePage(PageTypes.videoPush);
  await expect.element(panel('Camera 0')).toBeVisible();
  expect(await getPageAfter(3_600_000)).toBe(PageTypes.videoPush);
  move();
  expect(await getPageAfter(0)).toBe(PageTypes.live);
});

test('what happens behind a sent view has its full time on the live page, and what can show nothing leads nowhere', async () => {
  stopClock();
  const move = watchMotion(await openPage(), 10);
  StartupActions.completeStartup();
  const display = new EventDisplay();
  onTestFinished(() => display.stop());
  const getShown = () => PanelStore.getCameras('live').map(({ camera }) => camera.name);

  await getPageAfter(31_000);
  move(99);
  expect(await getPageAfter(20_000)).toBe(PageTypes.videoPush);
  expect(EventMonitoringStore.getReceivedEvents()).toMatchObject([{ acknowledged: false }]);

  await finger.tap(panel('Camera 0').element());
  move();
  move(99);
  expect(await getPageAfter(25_000)).toBe(PageTypes.videoPush);
  expect(await getPageAfter(6000)).toBe(PageTypes.live);
  await getPageAfter(7000);
  expect(getShown()).toEqual(['Camera 5']);
  await getPageAfter(5000);
  expect(getShown()).toEqual([]);
});

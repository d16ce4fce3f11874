/*
 * Runs the tool bar together with real search panels in a browser against a demo recorder, once
 * with a fisheye camera and once with one that has a motor. `focus` connects, puts the camera into
 * the live panel and hands back `search`, which a test calls only when its live view is as it
 * should be, because the search takes its camera from there. Pictures and views arrive some time
 * after an action, so most checks poll the stores, the demo server or the page until the expected
 * state is there.
 */
import { Clock } from '@brinmoor/recordings';
import { PLAYBACK_ENGINES, RendererContextWrapper } from '@brinmoor/renderer';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../../../../demo/site/depot/cameras';
import { recordedMinutes } from '../../../../../../test/browser/depot';
import { startFakePhone } from '../../../../../../test/browser/fakePhone';
import { render } from '../../../../../../test/browser/render';
import { connectToDemo, searchRecordings } from '../../../../../../test/browser/searchRecorder';
import { urls } from '../../../../api-v2';
import CameraActions from '../../../actions/CameraActions';
import PanelActions from '../../../actions/PanelActions';
import { dateTimeZoneText } from '../../../libs/UiUtils';
import { useStores } from '../../../libs/useStores';
import { SearchPanelGroup } from '../../../panels/SearchPanelGroup';
import { selectSource } from '../../../panels/selectSource';
import FrameStore from '../../../stores/FrameStore';
import PanelStore from '../../../stores/PanelStore';
import SearchStore from '../../../stores/SearchStore';
import { Camera } from '../../../types/Camera';
import { digitalPtzTypes, PTZControlDirections } from '../../../types/PtzTypes';
import { DigitalPtzManager } from '../../../utils/managers/DigitalPtzManager';
import { goToTime } from '../../../utils/search/goToTime';
import { SearchFocusToolbar } from './SearchFocusToolbar';

const { dewarp, panorama } = digitalPtzTypes;
const [start, end] = recordedMinutes(10);

/**
 * Gives `undefined` for an empty slot, so a poll on it simply goes on until a camera with the
 * expected view is there.
 */
const getKind = (group: string) => PanelStore.getCameraForSlot(group, 0)?.camera.getDigitalPtzType();
const isPadShown = () => PanelStore.getDisplay('search').ptz;

/**
 * A tiny canvas is enough to tell two pictures apart. It is read back again and again while
 * polling, which `willReadFrequently` keeps cheap.
 */
const reader = new OffscreenCanvas(16, 12).getContext('2d', { willReadFrequently: true });
/**
 * Turns the frame into text, 16 × 12 pixels of 4 values each, so 768 numbers, because `toBe` would
 * compare two arrays by identity. Without a frame it is `undefined`.
 */
function getPicture(): string | undefined {
  const frame = FrameStore.getFrameForSlot('search', 0);
  if (!frame || !reader) return undefined;
  frame.drawOn(reader);
  return reader.getImageData(0, 0, 16, 12).data.join();
}

/** Searches a camera of the depot, and puts it in focus. */
async function focus(name: keyof typeof cameraIds) {
  const { demo, server, cameras } = await connectToDemo({ recorders: ['depot'] });
  const manager = new DigitalPtzManager();
  onTestFinished(() => manager.cleanup());
  // Both ids are made into text, so the comparison doesn't depend on their types.
  const source = cameras.find(({ id }) => `${id}` === `${cameraIds[name]}`);
  const camera = new Camera(source);
  PanelActions.setCamera({ id: 'live', slot: 0, camera });
  const search = async () => {
    // Read at the time of the call, not when `focus` runs: a digital view that the test has opened
    // in the live panel in the meantime goes into the search with its camera. The plain camera is
    // used only if the live group is empty.
    const items = [PanelStore.getCamerasArray('live')[0] ?? camera];
    await searchRecordings({ items, start, end, clock: new Clock(5.5) });
    const shown = PanelStore.getCameraForSlot('search', 0);
    // Comes after the search, which fills the slot that `shown` is read from.
    PanelActions.setFocusCamera({ groupId: 'search', slot: 0, camera: shown?.camera });
    render(
      <RendererContextWrapper playbackEngines={[...PLAYBACK_ENGINES]} onSelectSource={selectSource}>
        <SearchFocusToolbar groupId="search" slot={0} onBackTap={() => {}} />
        <div style={{ width: 400, height: 300 }}>
          <Panels />
        </div>
      </RendererContextWrapper>,
    );
    goToTime(start, 0);
  };
  // Asks the demo server rather than the stores, so a view that was dropped in the page but left
  // open on the server would show up.
  const openKinds = async () => (await demo.openViews(server.id)).map(({ kind }) => kind);
  return { demo, camera, search, openKinds };
}

function Panels() {
  const metadata = useStores(() => SearchStore.getMetadata() ?? undefined);
  return <SearchPanelGroup id="search" expandedPanel={0} range={{ start, end }} metadata={metadata} />;
}

test('a fisheye view of the live page goes on over the recording, and is left alone itself', async () => {
  const { camera, search, openKinds } = await focus('canteen');
  PanelActions.createDigitalPtzForSlot({ id: 'live', slot: 0, camera, type: dewarp });
  await expect.poll(() => getKind('live')).toBe(dewarp);
  // Kept for the end of the test: the kind alone wouldn't tell whether the live view had been
  // replaced by another of the same kind.
  const ofLive = PanelStore.getCameraForSlot('live', 0)?.camera.key;

  await search();
  expect(getKind('search')).toBe(dewarp);
  await expect.poll(isPadShown).toBe(true);
  await expect.poll(() => FrameStore.getFrameTimeForSlot('search', 0)).toEqual(start);
  await page.getByRole('button', { name: 'Enable Panorama' }).click();
  await expect.poll(() => getKind('search')).toBe(panorama);
  // The camera in the slot may change before its picture does. This waits until the frame shown
  // belongs to the panorama too.
  await expect
    .poll(() => FrameStore.getFrameInfoForSlot('search', 0)?.item.getDigitalPtzType())
    .toBe(panorama);
  await expect.poll(() => page.getByText('Video is buffering').elements()).toEqual([]);

  // The recording stands still, and yet shows where the view turns.
  const view = PanelStore.getCameraForSlot('search', 0)?.camera;
  if (!view) throw new Error('The panel is empty.');
  // Playback doesn't move, so a picture that differs from this one is taken as the sign that the
  // view has turned.
  const before = getPicture();
  CameraActions.ptzMove({ camera: view, direction: PTZControlDirections.left });
  await expect.poll(getPicture).not.toBe(before);
  CameraActions.ptzMove({ camera: view, direction: PTZControlDirections.none });

  await page.getByRole('button', { name: 'Disable Panorama' }).click();
  await expect.poll(() => getKind('search')).toBe(digitalPtzTypes.none);
  expect(isPadShown()).toBe(false);
  // Only the view of the live page is left: the one of the search has been closed, and the other
  // wasn't touched.
  await expect.poll(openKinds).toEqual([dewarp]);
  expect(PanelStore.getCameraForSlot('live', 0)?.camera.key).toBe(ofLive);
});

test('a camera with a motor gets no pad over its recordings, whose pictures go out whole, under the time of the search', async () => {
  const phone = startFakePhone();
  const { demo, camera, search } = await focus('fence');
  await search();
  await expect.element(page.getByRole('button', { name: 'Camera Settings' })).toBeVisible();
  await expect.poll(() => FrameStore.getFrameTimeForSlot('search', 0)).toEqual(start);
  // Checked only after the first picture has come; before that, the pad could be missing just
  // because nothing is shown yet.
  expect(isPadShown()).toBe(false);
  expect(page.getByRole('button', { name: 'PTZ' }).elements()).toEqual([]);

  // Shares the frame and waits for one more entry than before, so a second call can't take the
  // result of the first for its own. Without a picture, the empty blob makes `createImageBitmap`
  // reject, and the test fails.
  const share = async () => {
    const before = phone.shared.length;
    await page.getByRole('button', { name: 'Share Frame' }).click();
    await expect.poll(() => phone.shared).toHaveLength(before + 1);
    const { message, contents: [picture] = [] } = phone.shared.at(-1) ?? {};
    const { width, height } = await createImageBitmap(picture ?? new Blob());
    return { message, size: { width, height } };
  };
  // Expected in the clock that the search was made with, whatever the time zone of the browser.
  const message = expect.stringContaining(`Time: ${dateTimeZoneText(start, new Clock(5.5))}\n`);
  expect(await share()).toEqual({ message, size: camera.resolution() });
  // From here on the request for the video fails, and what is shared must be the frame on the
  // screen, under the same message.
  await demo.answer(urls.searchVideo, { status: 500 });
  const { width, height } = FrameStore.getFrameForSlot('search', 0) ?? {};
  // The frame shown has to be smaller than the full picture, or the two shares would have the same
  // size and prove nothing about where each came from.
  expect(width).toBeLessThan(camera.resolution().width ?? 0);
  expect(await share()).toEqual({ message, size: { width, height } });
});

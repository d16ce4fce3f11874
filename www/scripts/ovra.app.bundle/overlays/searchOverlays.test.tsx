import { Clock, deviceClock } from '@brinmoor/recordings';
import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import { showSearch } from '../../../../test/browser/showSearch';
import * as KZWEB2 from '../../api-v2';
import CameraActions from '../actions/CameraActions';
import FrameActions from '../actions/FrameActions';
import SearchActions from '../actions/SearchActions';
import { dateTimeText } from '../libs/UiUtils';
import { Content, FontColor, Position } from '../libs/video/OSD';
import { ArchiveCamera } from '../types/ArchiveCamera';
import { Camera } from '../types/Camera';
import { CameraOSD } from './CameraOSD';
import { FrameBorderColors } from './FrameBorderColors';
import { OverlayContainer } from './OverlayContainer';
import type { Overlay } from './OverlayProps';
import { SearchCameraFrameBorder } from './SearchCameraFrameBorder';

const at = (minute: number) => new Date(Date.UTC(2025, 11, 4, 12, minute));

/** A camera of a recorder that is five and a half hours ahead, and its copy in the cloud. */
function listCameras() {
  const { server, camera } = listRecorder(addService('http://gate.example'));
  server.gmtOffset = 5.5;
  server.macAddress = '00-16-3E';
  const source = camera(1).source as KZWEB2.Camera;
  const copy = ArchiveCamera.fromCamera(source, { id: 1 });
  if (!copy) throw new Error('The recorder has a hardware address.');
  return { server, source, camera: camera(1), copy: new Camera(copy) };
}

const show = (camera: Camera, overlay: Overlay) =>
  render(
    <div style={{ position: 'relative', containerType: 'size', width: 400, height: 300 }}>
      <OverlayContainer id="search" camera={camera} slot={0} overlays={[overlay]} />
    </div>,
  ).container;

test('the frame tells why the camera was recording at the time that is shown, be it dragged to', async () => {
  const { source, camera } = listCameras();
  const stretches = [
    [1, 3, 0x00],
    [3, 5, 0xc0],
    [7, 9, 0x80],
  ].map(([start = 0, end = 0, flags]) => new KZWEB2.MetadataItem(at(start), at(end), flags));
  const metadata = new KZWEB2.Metadata([new KZWEB2.MetadataInformation(source, stretches)]);
  showSearch({ items: [camera], start: at(0), end: at(9) }, { nvr: { metadata, search: null } });

  const container = show(camera, <SearchCameraFrameBorder key="border" />);
  const getColor = () => container.querySelector<HTMLElement>('[data-color]')?.dataset.color;
  const { freeRun, alarm, motion } = FrameBorderColors;
  const expected = [
    { minute: 0, color: undefined },
    { minute: 2, color: freeRun },
    { minute: 4, color: alarm },
    { minute: 6, color: undefined },
    { minute: 8, color: motion },
  ];
  for (const { minute, color } of expected) {
    SearchActions.setTime(at(minute));
    await expect.poll(getColor).toBe(color);
  }
  SearchActions.setSpeedSearch(true);
  SearchActions.setSpeedSearchTime(at(2));
  await expect.poll(getColor).toBe(freeRun);
});

test.each([
  { zone: "the recorder's time", clock: new Clock(5.5) },
  { zone: 'the time of a recorder in Greenwich', clock: new Clock(0) },
  { zone: "the device's time", clock: deviceClock },
])(
  'in $zone, the text on the video of a camera and of its copy says the same as the timeline',
  ({ clock }) => {
    const { camera, copy } = listCameras();
    showSearch({ items: [camera, copy], start: at(0), end: at(9), clock });
    for (const [slot, shown] of [camera, copy].entries()) {
      const osd = {
        position: Position.topLeft,
        content: [Content.date, Content.time, Content.timezone],
        font: {
          name: 'Helvetica',
          size: 9,
          color: FontColor.white,
          style: 'normal',
          weight: 'normal',
          family: 'swiss',
        },
        lastUpdated: new Date(),
      } as const;
      CameraActions.osdSuccess({ osd, key: shown.key });
      const frame = { width: 4, height: 3, drawOn() {}, moveTo() {} };
      FrameActions.setFrame({ id: 'search', slot, item: shown, frame, time: at(4) });
      const { textContent } = show(shown, <CameraOSD key="osd" />);
      expect(textContent).toContain(dateTimeText(at(4), true, clock));
      expect(textContent).toContain(clock.zoneText(at(4)));
    }
  },
);

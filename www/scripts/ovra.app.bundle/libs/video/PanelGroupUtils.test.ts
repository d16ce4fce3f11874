/*
 * Checks the small calculations behind a panel group, such as paging through cameras and choosing
 * a layout, and then what a group becomes when it is stored or sent to others. Ten cameras of one
 * server, each named by its digit, serve all the tests, so that a screen can be written as "0123".
 * The last part puts five different panels into one layout and runs them through both conversions.
 */
import { ROI_SCALING_MAX } from '@brinmoor/renderer';
import { describe, expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { Camera } from '../../types/Camera';
import { getServerKey } from '../../types/StoreUtils';
import { getClientViewForPanelGroup } from './getClientViewForPanelGroup';
import { getViewForPanelGroup } from './getViewForPanelGroup';
import { LayoutTypes } from './LayoutTypes';
import { getNextTraversalCameras, getPanelIconSize, getViewLayout, isRoiActive } from './PanelGroupUtils';

const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example/'), 'Gate', '1');
const cameras = Array.from({ length: 10 }, (_, id) => new Camera(new KZWEB2.Camera(server, id, 0, `${id}`)));

/** Panels from a text such as "0123", with a "-" for an empty one. */
const panelsOf = (shown: string) =>
  [...shown].flatMap((name, slot) => {
    // Neither "-" nor a letter is a number, so both find no camera here. The dash then leaves its
    // slot empty, and a letter becomes a camera that isn't among the ten.
    const camera = cameras[Number(name)];
    return camera
      ? { slot, camera }
      : name === '-'
        ? []
        : { slot, camera: new Camera(new KZWEB2.Camera(server, name)) };
  });

// Paging wraps around: "8901" follows "4567". With empty panels at the end, the last camera is
// shown again, so "5---" goes on with "5678". Backwards the first panel counts: "5---" leads to
// "1234", but "-5--" to "2345". No camera comes twice: five panels with three cameras available
// get three.
test.each([
  { shown: '0123', next: '4567', previous: '6789' },
  { shown: '4567', next: '8901', previous: '0123' },
  { shown: '6789', next: '0123', previous: '2345' },
  { shown: '8901', next: '2345', previous: '4567' },
  { shown: '2345', next: '6789', previous: '8901' },
  { shown: '5---', next: '5678', previous: '1234' },
  { shown: '-5--', next: '5678', previous: '2345' },
  { shown: '--5-', next: '5678', previous: '2345' },
  { shown: '----', next: '0123', previous: '6789' },
  { shown: 'xxxx', next: '0123', previous: '6789' },
  { shown: '3', next: '4', previous: '2' },
  { shown: '9', next: '0', previous: '8' },
  { shown: '0', next: '1', previous: '9' },
  { shown: '01234', available: 3, next: '012', previous: '012' },
  { shown: '12---', available: 3, next: '201', previous: '012' },
  { shown: '0123', available: 0, next: '', previous: '' },
  { shown: '', next: '', previous: '' },
])('with "$shown" on the screen, "$next" comes next and "$previous" lies before', (given) => {
  const { shown, available = 10, next, previous } = given;
  // The length of the text counts empty panels too, so "----" still asks for four cameras.
  const step = (forwards: boolean) =>
    getNextTraversalCameras(panelsOf(shown), cameras.slice(0, available), shown.length, forwards)
      .map(({ name }) => name)
      .join('');
  expect([step(true), step(false)]).toEqual([next, previous]);
});

// The smallest layout with enough room is expected: 5 panels get the six of "1+5". A number below
// any layout gives the single panel, one above all gives the largest grid, and a name with
// "ScrollView" in it outweighs the number.
test.each([
  { name: 'Yard', layout: 5, shown: '1+5' },
  { name: 'Yard', layout: 9, shown: '3x3' },
  { name: 'Yard', layout: -1, shown: '1x1' },
  { name: 'Yard', layout: 64, shown: '5x5' },
  { name: 'My ScrollView of old', layout: 64, shown: 'ScrollView Layout' },
])('a view "$name" of $layout panels is shown as $shown', ({ shown, ...view }) => {
  expect(getViewLayout(view).name).toBe(shown);
});

const WHOLE = { top: 0, left: 0, width: ROI_SCALING_MAX, height: ROI_SCALING_MAX };
const PART = { top: 10, left: 20, width: 300, height: 300 };

// A rectangle of full size is the whole picture and thus not enlarged, but moving it by 1 already
// makes it count.
test.each([
  { roi: undefined, isActive: false },
  { roi: WHOLE, isActive: false },
  { roi: PART, isActive: true },
  { roi: { ...WHOLE, left: 1 }, isActive: true },
])('that $roi is an enlarged part is $isActive', ({ roi, isActive }) => {
  expect(isRoiActive(roi)).toBe(isActive);
});

// The expected sizes are a fifth of the panel's height, but at most 64: 300 gives 60, 50 gives 10,
// and 800 gives 64 instead of 160. A panel without width, or none at all, gives 20.
test.each([
  { panel: { width: 400, height: 300 }, size: 60 },
  { panel: { width: 1000, height: 800 }, size: 64 },
  { panel: { width: 400, height: 50 }, size: 10 },
  { panel: { width: 0, height: 300 }, size: 20 },
  { panel: undefined, size: 20 },
])('the icon of a panel of $panel is $size px high', ({ panel, size }) => {
  expect(getPanelIconSize(panel)).toBe(size);
});

describe('what a group shows', () => {
  const { digital } = KZWEB2.ptzTypes;
  const [plain, zoomed, whole] = cameras;
  // Makes a digital view with an id of its own, such as 93, whose source is the plain camera 3.
  // The conversions below must name the source, not the view.
  const viewOf = (id: number, type: string, rectangle?: KZWEB2.DigitalPtzRectangle) =>
    new Camera(
      Object.assign(new KZWEB2.Camera(server, 90 + id), {
        sourceCamera: cameras[id]?.source,
        ptzType: digital,
        digitalPtzType: type,
        // Takes the place of the request to the recorder and calls back at once. Without a
        // rectangle the status tells of a failure.
        getDigitalPtzRectangle: (
          callback: KZWEB2.Callback<[KZWEB2.Camera, KZWEB2.DigitalPtzRectangle | undefined]>,
        ) => callback(new KZWEB2.ResponseStatus(rectangle !== undefined), undefined as never, rectangle),
      }),
    );
  const speaker = new KZWEB2.AudioDevice(server, '4', 'Gate');
  const rectangle = new KZWEB2.DigitalPtzRectangle(10, 20, 300, 200);
  // Array elements may be undefined to the type checker; this rules it out for the panels below.
  if (!plain || !zoomed || !whole) throw new Error('There are ten cameras.');
  // Slot 4 stays empty, so the results show that items keep their slot and aren't counted anew.
  const shown = [
    { slot: 0, camera: plain },
    { slot: 1, camera: zoomed, roi: PART },
    { slot: 2, camera: whole, roi: WHOLE },
    { slot: 3, camera: viewOf(3, 'dewarp') },
    { slot: 5, camera: viewOf(4, 'panorama', rectangle) },
  ];
  const layout = LayoutTypes[4];

  test('is stored with its enlarged parts and with where its views look now', async () => {
    const serverKey = getServerKey(server);
    const content = { layout, cameras: shown, audioOutput: speaker };
    const item = { serverKey, type: 1 };
    // The rectangle of panel 2 is stored although it covers the whole picture, while panel 0 has
    // none to store. The dewarped view can't tell where it looks and is still kept, with zeros.
    expect(await getClientViewForPanelGroup('Yard', content)).toEqual({
      name: 'Yard',
      size: 6,
      items: [
        { ...item, index: 0, item: 0 },
        { ...item, index: 1, item: 1, digitalPtz: { type: 'normal', ...PART } },
        { ...item, index: 2, item: 2, digitalPtz: { type: 'normal', ...WHOLE } },
        { ...item, index: 3, item: 3, digitalPtz: { type: 'dewarp', top: 0, left: 0, width: 0, height: 0 } },
        {
          ...item,
          index: 5,
          item: 4,
          digitalPtz: { type: 'panorama', left: 10, top: 20, width: 300, height: 200 },
        },
      ],
      audio: { output: { serverKey, item: '4' } },
    });
    // A panorama is stricter than the dewarped view above: when its rectangle can't be had,
    // storing fails as a whole.
    const silent = { layout, cameras: [{ slot: 0, camera: viewOf(5, 'panorama') }] };
    await expect(getClientViewForPanelGroup('Yard', silent)).rejects.toThrow();
  });

  test('can be sent to others as a view of the web service', () => {
    // Enlarged parts don't travel with this kind of view: panels 1 and 2 come out like the plain
    // one. The speaker becomes one more item, in slot 0 beside the camera there.
    const view = getViewForPanelGroup(layout, shown, speaker);
    expect([view.name, view.folder?.id, view.layout, view.order]).toEqual(['', 0, 6, 0]);
    expect(
      view.items.map(({ id, type, slotIndex, digitalPtzType }) => [id, type, slotIndex, digitalPtzType]),
    ).toEqual([
      ['0', KZWEB2.Camera, 0, null],
      ['1', KZWEB2.Camera, 1, null],
      ['2', KZWEB2.Camera, 2, null],
      ['3', KZWEB2.Camera, 3, 'dewarp'],
      ['4', KZWEB2.Camera, 5, 'panorama'],
      ['4', KZWEB2.AudioDevice, 0, null],
    ]);
  });
});

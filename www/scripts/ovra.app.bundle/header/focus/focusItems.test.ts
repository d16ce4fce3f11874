/*
 * Checks the three rules that decide what the focused camera offers: its tool bar items, whether
 * it can go to a preset, and whether its pad comes along. The tables combine a few kinds of camera
 * with the user's rights, and call the functions directly, without stores or drawing.
 */
import { describe, expect, test } from 'vitest';
import * as KZWEB2 from '../../../api-v2';
import { Camera } from '../../types/Camera';
import { canRecallPresets, getFocusItems, startsWithPad } from './focusItems';

const { standard, digital } = KZWEB2.ptzTypes;
const { normal, dewarp, panorama } = KZWEB2.digitalPtzTypes;

const server = new KZWEB2.Server(new KZWEB2.Service('https://gate.example'), 'Gate', '1');
/**
 * Traits are laid over a plain camera, so a kind names only what sets it apart.
 */
const make = (traits: Partial<KZWEB2.Camera>) =>
  new Camera(Object.assign(new KZWEB2.Camera(server, 1, 0, 'Camera'), traits));

/**
 * A fisheye merely offers views, while a view is itself steered digitally. The region offers only
 * the normal type, which brings neither a view button nor presets.
 */
const cameras = {
  fixed: make({}),
  mechanical: make({ ptz: true, ptzType: standard }),
  fisheye: make({ digitalPtzTypes: [dewarp, panorama] }),
  view: make({ ptz: true, ptzType: digital, digitalPtzTypes: [dewarp, panorama], digitalPtzType: dewarp }),
  region: make({ digitalPtzTypes: [normal] }),
  both: make({ ptz: true, ptzType: standard, digitalPtzTypes: [dewarp] }),
};
const none = { steer: false, saveImage: false, push: false };
const steer = { ...none, steer: true };

describe('the tool bar of the camera in focus', () => {
  test.each([
    { kind: 'fixed', rights: steer, items: [] },
    {
      kind: 'fixed',
      rights: { ...none, saveImage: true, push: true },
      items: ['shareFrame', 'videoPush'],
    },
    { kind: 'mechanical', rights: steer, items: ['ptz', 'ptzPresets'] },
    { kind: 'mechanical', rights: none, items: [] },
    { kind: 'fisheye', rights: none, items: ['dewarp', 'panorama', 'ptzPresets'] },
    { kind: 'region', rights: steer, items: [] },
    { kind: 'both', rights: steer, items: ['ptz', 'dewarp', 'ptzPresets'] },
    { kind: 'both', rights: none, items: ['dewarp', 'ptzPresets'] },
  ] as const)('offers for one that is $kind, with the rights $rights, $items', ({ kind, rights, items }) => {
    // The details are offered whatever the rights, so they are added here instead of in each row.
    // The comparison also fixes the order of the items.
    expect(getFocusItems(cameras[kind], rights)).toEqual([...items, 'cameraDetails']);
  });

  // For a mechanical camera that may be steered, the answer follows the pad. For the others the
  // pad doesn't matter: a fisheye is refused even with it, and a view is allowed without it.
  test.each([
    { kind: 'mechanical', isPadShown: true, canRecall: true },
    { kind: 'mechanical', isPadShown: false, canRecall: false },
    { kind: 'fisheye', isPadShown: true, canRecall: false },
    { kind: 'view', isPadShown: false, canRecall: true },
  ] as const)('lets one that is $kind go to presets, pad shown $isPadShown: $canRecall', (one) => {
    expect(canRecallPresets(cameras[one.kind], steer, one.isPadShown)).toBe(one.canRecall);
  });

  // An enlarged part of the picture keeps the pad away from a camera that would otherwise start
  // with it.
  const zoomed = { left: 10, top: 10, width: 40, height: 40 };
  test.each([
    { kind: 'mechanical', rights: steer, roi: undefined, isThere: true },
    { kind: 'mechanical', rights: steer, roi: zoomed, isThere: false },
    { kind: 'mechanical', rights: none, roi: undefined, isThere: false },
    { kind: 'view', rights: steer, roi: undefined, isThere: true },
    { kind: 'fisheye', rights: steer, roi: undefined, isThere: false },
  ] as const)('brings the pad for one that is $kind, right $rights.steer, zoom $roi: $isThere', (one) => {
    expect(startsWithPad(cameras[one.kind], one.rights, one.roi)).toBe(one.isThere);
  });
});

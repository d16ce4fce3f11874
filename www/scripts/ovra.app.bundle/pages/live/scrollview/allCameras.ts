import { type Camera, getListedKey } from '../../../types/Camera';
import type { LiveCamera } from '../../../types/LiveCamera';

/** What a group shows of a camera: in the panel of this number, unless the group has yet to follow the list. */
export function findPanel(
  panels: readonly LiveCamera[],
  { key }: Camera,
  index: number,
): LiveCamera | undefined {
  const expected = panels[index];
  if (expected && getListedKey(expected.camera) === key) return expected;
  return panels.find((panel) => getListedKey(panel.camera) === key);
}

/** Whether a group shows these cameras, and in this order. */
export const isInOrder = (panels: readonly LiveCamera[], cameras: readonly Camera[]): boolean =>
  panels.length === cameras.length &&
  panels.every((panel, index) => panel.slot === index && getListedKey(panel.camera) === cameras[index]?.key);

/** Where the list has the camera of a panel, be its number right or out of date. */
export function findPlaceInList(
  cameras: readonly Camera[],
  panel: Pick<LiveCamera, 'camera' | 'slot'> | undefined,
): number | undefined {
  if (!panel) return undefined;
  const key = getListedKey(panel.camera);
  if (cameras[panel.slot]?.key === key) return panel.slot;
  const place = cameras.findIndex((camera) => camera.key === key);
  return place === -1 ? undefined : place;
}

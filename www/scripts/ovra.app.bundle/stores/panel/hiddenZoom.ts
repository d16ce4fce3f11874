import { toClientView } from '../../libs/video/PanelGroupUtils';
import { getListedKey } from '../../types/Camera';
import type { ClientViewItem } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { findCamera } from '../aggregators/View';
import { withCameras } from './groupChanges';
import type { PanelGroup } from './PanelGroup';

/*
 * The scroll view and the pages show the list of all cameras. Zoom and digital-PTZ views belong to the cameras there: what leaves
 * the screen comes back as it was.
 */

/** Zoom and digital-PTZ views that the user has chosen for cameras on which no panel of the live page is now. */
export type HiddenZoom = readonly ClientViewItem[];

const keyOf = ({ camera }: LiveCamera) => getListedKey(camera);
const keysOf = ({ cameras }: PanelGroup) => new Set(cameras.map(keyOf));

/** A group with some cameras of the list, each as the user has left it. */
export function withListedPanels(
  group: PanelGroup,
  listed: readonly LiveCamera[],
  hidden: HiddenZoom,
): PanelGroup {
  const known = [...hidden.flatMap((item) => findCamera(item) ?? []), ...group.cameras];
  const panels = new Map(known.map((shown) => [keyOf(shown), shown]));
  const cameras = listed.map(({ camera, slot }) => {
    const panel = panels.get(camera.key);
    const isView = panel && panel.camera.key !== camera.key;
    return { ...panel, camera: isView ? panel.camera : camera, slot };
  });
  return withCameras(group, cameras);
}

/** What is hidden once a group has changed. */
export function hideZoom(hidden: HiddenZoom, before: PanelGroup, after: PanelGroup): HiddenZoom {
  const shown = keysOf(after);
  const leaving = before.cameras.filter((panel) => !shown.has(keyOf(panel)));
  const { items } = toClientView('', { layout: before.layout, cameras: leaving });
  const known = new Set([...shown, ...keysOf(before)]);
  const isHidden = (panel?: LiveCamera) => !panel || !known.has(keyOf(panel));
  return [
    ...hidden.filter((item) => isHidden(findCamera(item))),
    ...items.filter(({ digitalPtz }) => digitalPtz),
  ];
}

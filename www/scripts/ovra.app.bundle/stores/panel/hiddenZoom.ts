import type { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import { toClientView } from '../../libs/video/PanelGroupUtils';
import { getListedKey } from '../../types/Camera';
import type { ClientViewItem } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { itemKey } from '../../types/StoreUtils';
import { findCamera } from '../aggregators/View';
import { withCameras } from './groupChanges';
import type { PanelGroup } from './PanelGroup';

/*
 * The scroll view and the pages show the list of all cameras. Zoom and digital-PTZ views belong to the cameras there: what leaves
 * the screen comes back as it was.
 */

/**
 * Zoom and digital-PTZ views that the user has chosen for cameras on which no panel of the live page is now. In the same run a view
 * keeps its record, and with it what the recorder has made, which looks where nobody else could turn it.
 */
export type HiddenZoom = readonly (ClientViewItem & { view?: DigitalPtzView })[];

const keyOf = ({ camera }: LiveCamera) => getListedKey(camera);
const keyOfItem = ({ serverKey, item }: ClientViewItem) => itemKey(serverKey, item);

/** A group with some cameras of the list, each as the user has left it. */
export function withListedPanels(
  group: PanelGroup,
  listed: readonly LiveCamera[],
  hidden: HiddenZoom,
): PanelGroup {
  const known = [...hidden.flatMap(findHidden), ...group.cameras];
  const panels = new Map(known.map((shown) => [keyOf(shown), shown]));
  const cameras = listed.map(({ camera, slot }) => {
    const panel = panels.get(camera.key);
    const isView = panel && panel.camera.key !== camera.key;
    return { ...panel, camera: isView ? panel.camera : camera, slot };
  });
  return withCameras(group, cameras);
}

function findHidden({ view, ...item }: HiddenZoom[number]): LiveCamera[] {
  const shown = findCamera(item);
  return shown ? [view ? { ...shown, digitalPtzView: view } : shown] : [];
}

/** What is hidden once a group has changed. What only waits there counts like what is shown. */
export function hideZoom(hidden: HiddenZoom, before: PanelGroup, after: PanelGroup): HiddenZoom {
  const items = listItems(before);
  const left = new Set(listItems(after).map(keyOfItem));
  const known = new Set([...left, ...items.map(keyOfItem)]);
  const views = new Map(before.cameras.map((shown) => [keyOf(shown), shown.digitalPtzView]));
  return [
    ...hidden.filter((item) => !known.has(keyOfItem(item))),
    ...items
      .filter((item) => item.digitalPtz && !left.has(keyOfItem(item)))
      .map((item) => ({ ...item, view: views.get(keyOfItem(item)) })),
  ];
}

const listItems = ({ layout, cameras, waiting }: PanelGroup) =>
  toClientView('', { layout, cameras, waiting }).items;

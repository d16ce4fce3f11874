import { partition } from 'es-toolkit';
import { toClientView } from '../../libs/video/PanelGroupUtils';
import { getListedKey } from '../../types/Camera';
import type { ClientViewItem } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { findCamera } from '../aggregators/View';
import { withCameras } from './groupChanges';
import type { PanelGroup } from './PanelGroup';

type Listed = {
  group: PanelGroup;
  /** What the user has chosen for cameras that are left out. */
  hiddenZoom: readonly ClientViewItem[];
};

/**
 * The scroll view with a panel for each camera of a list. Zoom and digital-PTZ views belong to the cameras there: whatever
 * the list leaves out comes back as it was.
 */
export function withListedPanels(before: Listed, listed: readonly LiveCamera[]): Listed {
  const { group } = before;
  const keys = new Set(listed.map(({ camera }) => camera.key));
  const isListed = (shown?: LiveCamera) => shown !== undefined && keys.has(getListedKey(shown.camera));

  const [returning, hidden] = partition(before.hiddenZoom, (item) => isListed(findCamera(item)));
  const known = [...returning.flatMap((item) => findCamera(item) ?? []), ...group.cameras];
  const panels = new Map(known.map((shown) => [getListedKey(shown.camera), shown]));
  const cameras = listed.map(({ camera, slot }) => {
    const panel = panels.get(camera.key);
    const isView = panel && panel.camera.key !== camera.key;
    return { ...panel, camera: isView ? panel.camera : camera, slot };
  });

  const leaving = group.cameras.filter((shown) => !isListed(shown));
  const { items } = toClientView('', { layout: group.layout, cameras: leaving });
  return {
    group: withCameras(group, cameras),
    hiddenZoom: [...hidden, ...items.filter(({ digitalPtz }) => digitalPtz)],
  };
}

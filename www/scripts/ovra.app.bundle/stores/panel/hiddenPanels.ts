import { difference, identity, partition, range, uniqBy, zip } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import type { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import { getLastingId } from '../../libs/video/mainStreams';
import { isScrollViewName, toClientView } from '../../libs/video/PanelGroupUtils';
import { type Camera, getListedKey, recorderCameraOf } from '../../types/Camera';
import type { ClientViewItem } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServerKey, isOwnedBy, itemKey } from '../../types/StoreUtils';
import { findCamera } from '../aggregators/View';
import { withCameras, withLayout } from './groupChanges';
import type { PanelGroup } from './PanelGroup';
import { isSlotTaken, stopWaiting, withWaiting } from './waitingView';

/*
 * What leaves the screen comes back as it was: the cameras for which a layout has no panel, and zoom and digital-PTZ views. The
 * scroll view and the pages show the list of all cameras, so there these belong to the cameras, whatever their panel.
 */

/**
 * A camera that no panel shows now, with its zoom. In the same run a digital-PTZ view keeps its record, and with it what the recorder
 * has made, which looks where nobody else could turn it.
 */
export type HiddenPanel = ClientViewItem & { view?: DigitalPtzView };

/** Zoom and digital-PTZ views that the user has chosen for cameras on which no panel of the live page is now. */
export type HiddenZoom = readonly HiddenPanel[];

const keyOf = ({ camera }: LiveCamera) => getListedKey(camera);
/** The key of its camera. */
export const keyOfItem = ({ serverKey, item }: ClientViewItem) => itemKey(serverKey, item);

/** The key under which a camera is hidden: that of its main stream also while another one stands for it. */
export function keyOfHidden(camera: Camera): string {
  const source = recorderCameraOf(camera)?.sourceCamera;
  return source ? itemKey(getServerKey(source.server), getLastingId(source)) : camera.key;
}

/** Those that aren't of some recorders and web services. */
export const withoutOwned = (panels: readonly HiddenPanel[], ownerKeys: readonly string[]) =>
  panels.filter(({ serverKey }) => !isOwnedBy(serverKey, ownerKeys));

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

function findHidden({ view, ...item }: HiddenPanel): LiveCamera[] {
  const shown = findCamera(item);
  return shown ? [view ? { ...shown, digitalPtzView: view } : shown] : [];
}

/** What is hidden once a group has changed. What only waits there counts like what is shown. */
export function hideZoom(hidden: HiddenZoom, before: PanelGroup, after: PanelGroup): HiddenZoom {
  const panels = listPanels(before);
  const left = new Set(listPanels(after).map(keyOfItem));
  const known = new Set([...left, ...panels.map(keyOfItem)]);
  return [
    ...hidden.filter((panel) => !known.has(keyOfItem(panel))),
    ...panels.filter((panel) => panel.digitalPtz && !left.has(keyOfItem(panel))),
  ];
}

function listPanels({ layout, cameras, waiting }: PanelGroup): HiddenPanel[] {
  const views = new Map(cameras.map(({ slot, digitalPtzView }) => [slot, digitalPtzView]));
  const { items } = toClientView('', { layout, cameras, waiting });
  return items.map((item) => ({ ...item, view: views.get(item.index) }));
}

/**
 * What is hidden once the user has picked a camera for a panel. The one that makes room takes the place that the picked one had among the
 * hidden ones. If that had none, and the user has picked both, it takes that of a camera that nobody has picked.
 */
export function hideReplaced(
  group: PanelGroup,
  slot: number,
  key: string,
): Pick<PanelGroup, 'hidden' | 'picked'> {
  const { hidden = [], picked = [] } = group;
  const replaced = listPanels(group).find(({ index }) => index === slot);
  const own = hidden.find((panel) => keyOfItem(panel) === key);
  const isPicked = picked.includes(slot);
  const place = own ?? (isPicked ? hidden.find(({ index }) => !picked.includes(index)) : undefined);
  if (!place || !replaced || keyOfItem(replaced) === key) return { hidden: group.hidden, picked };
  const { index } = place;
  return {
    hidden: hidden.map((panel) => (panel === place ? { ...replaced, index } : panel)),
    picked: picked.filter((other) => other !== index).map((other) => (other === slot ? index : other)),
  };
}

/** Where the cameras go that lose their panels to a smaller layout: into free ones, as far as there are any. */
function findFreePlaces(panels: readonly HiddenPanel[], length: number): (slot: number) => number {
  const slots = panels.map(({ index }) => index);
  const lost = slots.filter((slot) => slot >= length);
  const moves = new Map(zip(lost, difference(range(length), slots)));
  return (slot) => moves.get(slot) ?? slot;
}

/**
 * The group in another layout. Cameras for which that has no panel are hidden, and those for which it has one again are back. The scroll
 * view hides them all: which panels it shows, nobody has arranged.
 *
 * @param isFilled whether no panel is left free: hidden cameras come before any others
 */
export function withOtherLayout(group: PanelGroup, layout: KZWEB2.Layout, isFilled: boolean): PanelGroup {
  const { hidden = [] } = group;
  const isFromScrollView = isScrollViewName(group.layout.name) && group.hidden !== undefined;
  const arranged = isFromScrollView ? { ...group, cameras: [], waiting: undefined } : group;
  const panels = uniqBy([...listPanels(arranged), ...hidden], ({ index }) => index);
  if (isScrollViewName(layout.name)) return { ...withLayout(group, layout), hidden: panels };

  const move = isFilled ? findFreePlaces(panels, layout.length) : identity;
  const moved = panels.map((panel) => ({ ...panel, index: move(panel.index) }));
  const [shown, left] = partition(moved, ({ index }) => index < layout.length);
  const returning = shown.filter(({ index }) => !isSlotTaken(arranged, index));
  const changed = {
    ...withLayout(group, layout, [...arranged.cameras, ...returning.flatMap(findHidden)]),
    picked: group.picked?.map(move),
  };
  const late = returning.map(({ view, ...item }) => item);
  const items = [...(arranged.waiting?.items ?? []), ...late];
  const waiting = { name: '', size: 0, ...group.waiting, items };
  return { ...withWaiting({ ...changed, waiting }, stopWaiting.forLostSlots(changed)), hidden: left };
}

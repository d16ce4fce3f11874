import { type ROI, ROI_SCALING_MAX } from '@brinmoor/renderer';
import * as KZWEB2 from '../../../api-v2';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import {
  type ClientView,
  type ClientViewItem,
  type ItemReference,
  type StoredDigitalPtz,
  toAudioMember,
} from '../../types/ClientView';
import { getWantedView, type LiveCamera } from '../../types/LiveCamera';
import { getServerKey } from '../../types/StoreUtils';
import { LARGEST_LAYOUT, ScrollViewLayoutType } from './LayoutTypes';
import { getLastingId } from './mainStreams';
import { getLayoutForNumCameras } from './VideoUtils';

const { normal, dewarp } = KZWEB2.digitalPtzTypes;

/** Whether a layout or a view is the one long list of panels. Only its name tells. */
export const isScrollViewName = (name: string): boolean => name.includes('ScrollView');

/** The layout that shows a view: the smallest with enough panels, or else the largest. */
export function getViewLayout({ name, layout }: Pick<KZWEB2.View, 'name' | 'layout'>): KZWEB2.Layout {
  if (isScrollViewName(name)) return ScrollViewLayoutType;
  return getLayoutForNumCameras(layout) ?? LARGEST_LAYOUT;
}

/** The same for a view that the user has composed. They have named it, so its name tells nothing. */
export const getClientViewLayout = ({ size }: ClientView): KZWEB2.Layout =>
  getViewLayout({ name: '', layout: size });

/** Whether a panel shows only a part of its picture. */
export const isRoiActive = (roi?: ROI): boolean =>
  roi !== undefined &&
  (roi.top !== 0 || roi.left !== 0 || roi.width !== ROI_SCALING_MAX || roi.height !== ROI_SCALING_MAX);

/** Pixels. */
const DEFAULT_PANEL_ICON_SIZE = 20;
const MAX_PANEL_ICON_SIZE = 64;

/** The font size of an icon that stands in for a picture, in pixels. The panels have theirs from their style sheet. */
export function getPanelIconSize(panel?: { width?: number; height?: number }): number {
  const { width, height } = panel ?? {};
  if (!width || !height) return DEFAULT_PANEL_ICON_SIZE;
  return Math.min(MAX_PANEL_ICON_SIZE, 0.2 * Math.min(width, height));
}

/**
 * The cameras that follow those on the screen, or come before them: after the last one it begins anew, and none is
 * named twice. A page that wasn't full is filled up with the cameras around the one that it had. The live page doesn't go
 * by it: its pages are numbered, so that each keeps its cameras (`pages/live/paging/`).
 *
 * @param num how many panels there are
 */
export function getNextTraversalCameras(
  cameras: readonly LiveCamera[],
  availableCameras: readonly Camera[],
  num: number,
  forwards = true,
): Camera[] {
  const total = availableCameras.length;
  const ordered = cameras.toSorted((one, other) => one.slot - other.slot);
  const anchor = forwards ? ordered.at(-1) : ordered[0];
  const place = availableCameras.findIndex(({ key }) => key === anchor?.camera.key);
  const start = forwards ? findNextStart(place, anchor, num) : findPreviousStart(place, anchor, num, total);
  const ring = [...availableCameras, ...availableCameras];
  return ring.slice(Math.max(start, 0) % total).slice(0, Math.min(num, total));
}

function findNextStart(place: number, anchor: LiveCamera | undefined, num: number): number {
  if (place < 0) return 0;
  const isPageFull = num === 1 || anchor?.slot === num - 1;
  return isPageFull ? place + 1 : place;
}

function findPreviousStart(
  place: number,
  anchor: LiveCamera | undefined,
  num: number,
  total: number,
): number {
  if (place < 0) return total - num;
  const isPageFull = num === 1 || anchor?.slot === 0;
  const start = place - num + (isPageFull ? 0 : 1);
  return start < 0 ? start + total : start;
}

/** The cameras of recorders among some panels, in their order. */
export const getCameras = (items: readonly LiveCamera[]): KZWEB2.Camera[] =>
  items.flatMap(({ camera }) => recorderCameraOf(camera) ?? []);

/** What a panel group shows. */
export type PanelGroupContent = {
  layout: KZWEB2.Layout;
  cameras?: readonly LiveCamera[];
  audioInput?: KZWEB2.AudioDevice;
  audioOutput?: KZWEB2.AudioDevice;
  /** What keeps its place there, though it can't be shown. */
  waiting?: ClientView;
  /** A view from a larger device, of which the cameras are only what this one can show. */
  larger?: ClientView;
};

const toRoi = ({ x, y, width, height }: KZWEB2.DigitalPtzRectangle): ROI => ({
  left: x,
  top: y,
  width,
  height,
});

/** What a panel group shows, in the form in which it is stored: at once, with the positions that were reported last. */
export function toClientView(
  name: string,
  { layout, cameras = [], audioInput, audioOutput, waiting, larger }: PanelGroupContent,
): ClientView {
  const items = [...cameras.flatMap((shown) => toItem(shown) ?? []), ...(waiting?.items ?? [])];
  // Its first items have the panels here, in their order.
  const ofLarger = larger?.items.map((item, slot) => {
    const here = items.find(({ index }) => index === slot);
    return here ? { ...here, index: item.index } : item;
  });
  return {
    name,
    size: larger?.size ?? layout.length,
    items: ofLarger ?? items.toSorted((one, other) => one.index - other.index),
    ...toAudioMember(
      audioInput ? toReference(audioInput) : waiting?.audio?.input,
      audioOutput ? toReference(audioOutput) : waiting?.audio?.output,
    ),
  };
}

function toItem(shown: LiveCamera): ClientViewItem | undefined {
  const source = recorderCameraOf(shown.camera);
  if (!source) return undefined;
  const digitalPtz = toStoredZoom(shown, source);
  return {
    index: shown.slot,
    ...toReference(source.sourceCamera),
    item: getLastingId(source.sourceCamera),
    type: KZWEB2.ViewSlotItemTypes.camera,
    ...(digitalPtz && { digitalPtz }),
  };
}

function toStoredZoom(
  shown: LiveCamera,
  { resolution, sourceCamera }: KZWEB2.Camera,
): StoredDigitalPtz | undefined {
  const { kind: type = normal, start, rectangle } = getWantedView(shown) ?? {};
  if (type === normal) return shown.roi && { type, ...(shown.chosenRoi ?? shown.roi) };
  const preset = start && 'presetId' in start && { preset: start.presetId };
  const picture = sourceCamera.resolution;
  const size = picture && { pictureWidth: picture.width, pictureHeight: picture.height };
  if (type !== dewarp) return { type, ...(rectangle && { ...toRoi(rectangle), ...size }), ...preset };
  const { width = 0, height = 0 } = resolution ?? {}; // where it looks is known by its preset alone
  return { type, top: 0, left: 0, width, height, ...preset };
}

export const toReference = ({ server, id }: KZWEB2.Camera | KZWEB2.AudioDevice): ItemReference => ({
  serverKey: getServerKey(server),
  item: id,
});

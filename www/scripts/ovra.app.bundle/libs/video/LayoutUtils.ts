import { difference, range, sumBy } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { recorderCameraOf } from '../../types/Camera';
import type { ClientView } from '../../types/ClientView';
import type { LiveCamera } from '../../types/LiveCamera';
import { getServerKey } from '../../types/StoreUtils';
import { PlatformTypes } from '../../types/SupportedPlatforms';
import { DeviceUtils } from '../device/DeviceUtils';
import { createLayout, LayoutTypes, PhoneLayouts, type Place, TabletLayouts } from './LayoutTypes';
import { MaxPanelsByPlatform } from './MaxPanelsByPlatform';

const MAX_PANELS_IN_A_COLUMN = 4;
const MAX_PANELS_IN_TWO_COLUMNS = 16;

type Size = { width: number; height: number };

const portraitForms = new WeakMap<KZWEB2.Layout, KZWEB2.Layout>();

/** The layout for a page that is taller than wide: as many panels in the same order, and pictures that stay large. */
export function portraitLayoutForLayout(layout: KZWEB2.Layout): KZWEB2.Layout {
  const known = portraitForms.get(layout);
  if (known) return known;
  const portrait = createPortraitForm(layout);
  portraitForms.set(layout, portrait).set(portrait, portrait);
  return portrait;
}

function createPortraitForm({ name, length }: KZWEB2.Layout): KZWEB2.Layout {
  const columns = length <= MAX_PANELS_IN_A_COLUMN ? 1 : length <= MAX_PANELS_IN_TWO_COLUMNS ? 2 : 3;
  const isOneLeft = length % columns === 1;
  const missing = isOneLeft ? columns - 1 : 0; // the first panel takes them, so that the grid has no gap
  return createLayout(
    name,
    columns,
    Math.ceil((length + missing) / columns),
    Array.from({ length }, (_, slot): Place => {
      if (slot === 0) return [0, 0, 1 + missing];
      const cell = slot + missing;
      return [Math.floor(cell / columns), cell % columns];
    }),
  );
}

/** Of both forms of a layout, the one that shows larger pictures in an area that is only a part of the page. */
export function layoutForArea(layout: KZWEB2.Layout, area: Size): KZWEB2.Layout {
  const portrait = portraitLayoutForLayout(layout);
  return measurePictures(portrait, area) > measurePictures(layout, area) ? portrait : layout;
}

/** What all pictures cover together, each as wide as 16:9. */
const measurePictures = ({ width: columns, height: rows, slots }: KZWEB2.Layout, area: Size): number =>
  sumBy(slots, (slot) => {
    const width = (area.width * slot.width) / columns;
    const height = (area.height * slot.height) / rows;
    return Math.min(width / 16, height / 9) ** 2;
  });

/** The layout of the catalogue that a layout stands for, whichever way the page was turned when it was chosen. */
export const catalogueLayoutFor = (layout: KZWEB2.Layout): KZWEB2.Layout =>
  [...TabletLayouts, ...LayoutTypes].find(({ name }) => name === layout.name) ?? layout;

/** What is put on a panel group. */
type Content<View> = { layout: KZWEB2.Layout; view: View; cameras: readonly LiveCamera[] };

/** Leaves out what a recorder's view has beyond the panels of this device. Gaps between its cameras close. */
export function reduceViewToMax(
  layout: KZWEB2.Layout,
  view: KZWEB2.View,
  cameras: readonly LiveCamera[],
): Content<KZWEB2.View> {
  if (!isTooLarge(layout)) return { layout, view, cameras };
  const reducedLayout = layoutToMax();
  const items = view.items
    .slice(0, getMaxPanels())
    .map(({ id, serverInstance, type, digitalPtzType }, slot) => {
      return new KZWEB2.ViewSlotItem(id, serverInstance, type, slot, digitalPtzType);
    });
  const { name, folder, order, audioInput, description, id } = view;
  const { length } = reducedLayout;
  const reduced = new KZWEB2.View(
    name,
    folder,
    items,
    length,
    reducedLayout,
    order,
    audioInput,
    description,
    id,
  );
  const places = items
    .filter(({ type }) => type === KZWEB2.Camera)
    .map((item) => ({
      slot: item.slotIndex,
      isFor: ({ id, server }: KZWEB2.Camera) =>
        `${item.id}` === `${id}` &&
        `${item.server}` === server.id &&
        item.serverInstance?.service.hostUrl === server.service.hostUrl,
    }));
  return { layout: reducedLayout, view: reduced, cameras: moveToPlaces(cameras, places) };
}

/** The same for a view that is kept on this device, or was brought along from a larger one. */
export function reduceClientViewToMax(
  layout: KZWEB2.Layout,
  view: ClientView,
  cameras: readonly LiveCamera[],
): Content<ClientView> {
  if (!isTooLarge(layout)) return { layout, view, cameras };
  const items = view.items.slice(0, getMaxPanels()).map((item, index) => ({ ...item, index }));
  const places = items.map(({ index, item, serverKey }) => ({
    slot: index,
    isFor: ({ id, server }: KZWEB2.Camera) => `${item}` === `${id}` && serverKey === getServerKey(server),
  }));
  return { layout: layoutToMax(), view: { ...view, items }, cameras: moveToPlaces(cameras, places) };
}

const getMaxPanels = () => MaxPanelsByPlatform[DeviceUtils.getPlatform()];

const isTooLarge = ({ length }: KZWEB2.Layout) =>
  DeviceUtils.getPlatform() !== PlatformTypes.browser && length > getMaxPanels();

/** The layout with room for as many panels as the device shows. */
function layoutToMax(): KZWEB2.Layout {
  const offered = DeviceUtils.isTablet() ? TabletLayouts : PhoneLayouts;
  return offered.findLast(({ length }) => length === getMaxPanels()) ?? offered[0];
}

type CutPlace = { slot: number; isFor(source: KZWEB2.Camera): boolean };

/**
 * A view may show a camera twice: each of its places is taken once. A camera from beyond the cut gets a panel that would be
 * left to something else, such as a map, or none.
 */
function moveToPlaces(cameras: readonly LiveCamera[], places: readonly CutPlace[]): LiveCamera[] {
  const free = new Set(places);
  const spare = difference(
    range(getMaxPanels()),
    places.map(({ slot }) => slot),
  );
  return cameras.slice(0, getMaxPanels()).flatMap((shown) => {
    const source = recorderCameraOf(shown.camera)?.sourceCamera;
    const place = source && [...free].find(({ isFor }) => isFor(source));
    if (place) free.delete(place);
    const slot = place?.slot ?? spare.shift();
    return slot === undefined ? [] : { ...shown, slot };
  });
}

import * as KZWEB2 from '../../../api-v2';
import { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import type { EventContent } from '../../actions/EventMonitoringActions';
import { type AppliedView, applyView } from '../../actions/PanelActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { EventTarget } from '../../stores/aggregators/eventLinks';
import { findRaiser, type IsRaiser } from '../../stores/aggregators/findRaiser';
import { may } from '../../stores/aggregators/may';
import { getViewData } from '../../stores/aggregators/View';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import { getListedKey, toCamera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import { genServerItemKey, getCameraKey } from '../../types/StoreUtils';
import type { ViewData } from '../../types/ViewData';

const { live } = PanelGroupTypes;

/** What the live page shows of an event. */
export type Shown = {
  /** What is meant, whichever event calls for it. */
  target: string;
  /** The keys of what could be shown of it. A recorder that answers late adds to them. */
  parts: readonly string[];
};

/** Whether the user may see what an event shows. */
export const mayShow = (target: EventTarget): boolean =>
  target.kind !== 'camera' || may('watch', toCamera(target.camera));

type Description = { content: Omit<EventContent, 'event'>; shown: Shown };

/**
 * What a target shows on the live page.
 *
 * @param event the one that calls for it
 * @param before what is meant by what an event shows there now, if one does
 */
export function describeTarget(
  target: Exclude<EventTarget, { kind: 'audio' }>,
  event: KZWEB2.EventMonitorLinkEvent,
  before?: Shown['target'],
): Description {
  switch (target.kind) {
    case 'view': {
      const { view, ownerKey = '' } = target;
      const tree = ViewStore.getTree();
      const meant = `view ${ownerKey} ${tree.getId(view)}`;
      const { layout, cameras: named, audio } = arrangeView(view, findRaiser(event));
      // Where the recorder has none itself, any neighbour's may be meant.
      const views = tree.isOwnedBy(view, ownerKey) ? [view] : [view, ...tree.getNamesakes(view)];
      const items = views.flatMap((each) => each.items);
      const cameras = meant === before ? named.map((panel) => keepShown(items, panel, event)) : named;
      const parts = cameras.map(({ slot, camera }) => `${slot} ${getListedKey(camera)}`);
      return {
        content: { panels: { layout, cameras }, audioInput: audio?.source ?? null },
        shown: {
          target: meant,
          parts: audio ? [...parts, audio.key] : parts,
        },
      };
    }
    case 'tour': {
      const { tour, id, ownerKey } = target;
      return {
        content: { tourId: id, ownerKeys: TourStore.getTree().getOwnerKeys(tour) },
        shown: { target: `tour ${ownerKey} ${id}`, parts: [] },
      };
    }
    case 'camera': {
      const { camera, preset } = target;
      const key = getCameraKey(camera);
      const kind = preset === undefined ? undefined : findViewKind(camera);
      const start = preset ? { presetId: preset } : undefined;
      const digitalPtzView = kind ? new DigitalPtzView(kind, start) : undefined;
      const panel = { camera: toCamera(camera), slot: 0, digitalPtzView };
      return {
        content: { panels: { layout: LayoutTypes[0], cameras: [panel] } },
        shown: { target: `camera ${key} ${kind && preset}`, parts: [] },
      };
    }
  }
}

/**
 * A view as this device can show it, always with the camera that has raised the event. Where that would be left out, it takes the last
 * panel, so that no other camera moves when the next one raises an event.
 */
function arrangeView(view: KZWEB2.View, isRaiser?: IsRaiser): AppliedView<ViewData> {
  const arranged = applyView(getViewData(live, view));
  const { layout, cameras } = arranged;
  if (!isRaiser || cameras.some(({ camera }) => isRaiser(camera))) return arranged;
  const missing = findPanel(view, isRaiser);
  if (!missing) return arranged;
  const slot = layout.length - 1;
  return { ...arranged, cameras: [...cameras.filter((other) => other.slot !== slot), { ...missing, slot }] };
}

/** The panel that a view has for such a camera. Where several recorders have a view of one name, another one may have that panel. */
function findPanel(
  { name, folder, items, layout, layoutInfo }: KZWEB2.View,
  isRaiser: IsRaiser,
): LiveCamera | undefined {
  const panels = items.flatMap((item) =>
    CameraStore.getCamerasForView(new KZWEB2.View(name, folder, [item], layout, layoutInfo)),
  );
  return panels.find(({ camera }) => isRaiser(camera) && may('watch', camera));
}

/**
 * What a panel goes on with. Where several recorders have a view of one name, one that lists it late may have another camera for
 * the panel, which must not take the place of the one that the user is watching, unless it has raised the event.
 */
function keepShown(
  items: readonly KZWEB2.ViewSlotItem[],
  named: LiveCamera,
  event: KZWEB2.EventMonitorLinkEvent,
): LiveCamera {
  const shown = PanelStore.getCameraForSlot(live, named.slot);
  const key = shown && getListedKey(shown.camera);
  if (key === getListedKey(named.camera)) return shown ?? named;
  const isRaiser = findRaiser(event);
  // The last panel also keeps the camera of an event before, unless the default link shows the view as it was arranged.
  const mayStay =
    event.eventLink?.source?.type !== KZWEB2.EventMonitorLinkSourceTypes.Default &&
    (!isRaiser || PanelStore.getCameras(live).some(({ camera }) => isRaiser(camera)));
  const hasPlace = (slot: number) => mayStay || (slot === named.slot && !isRaiser?.(named.camera));
  const isNamed = items.some(
    ({ id, serverInstance, slotIndex }) =>
      hasPlace(slotIndex) && serverInstance && genServerItemKey(serverInstance, id) === key,
  );
  return shown && isNamed ? shown : named;
}

/** The kind of fisheye view to which a camera's digital presets belong, if it has any. */
const findViewKind = ({ digitalPtzTypes: kinds }: KZWEB2.Camera) =>
  kinds.find((kind, index) => index < 2 && kind !== digitalPtzTypes.normal);

import type * as KZWEB2 from '../../../api-v2';
import { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import type { EventContent } from '../../actions/EventMonitoringActions';
import { applyView } from '../../actions/PanelActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { EventTarget } from '../../stores/aggregators/eventLinks';
import { may } from '../../stores/aggregators/may';
import { getViewData } from '../../stores/aggregators/View';
import PanelStore from '../../stores/PanelStore';
import ViewStore from '../../stores/ViewStore';
import { getListedKey, toCamera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import { genServerItemKey, getCameraKey } from '../../types/StoreUtils';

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
 * @param before what is meant by what an event shows there now, if one does
 */
export function describeTarget(
  target: Exclude<EventTarget, { kind: 'audio' }>,
  before?: Shown['target'],
): Description {
  switch (target.kind) {
    case 'view': {
      const { layout, cameras: named, audio } = applyView(getViewData(live, target.view));
      const meant = `view ${target.ownerKey} ${ViewStore.generateHistoryName(target.view)}`;
      const cameras = meant === before ? named.map((shown) => keepShown(target.view, shown)) : named;
      const parts = cameras.map(({ slot, camera }) => `${slot} ${camera.key}`);
      return {
        content: { panels: { layout, cameras }, audioInput: audio?.source ?? null },
        shown: {
          target: meant,
          parts: audio ? [...parts, audio.key] : parts,
        },
      };
    }
    case 'tour': {
      const { id, ownerKey } = target;
      return {
        content: { tourId: id, ownerKey },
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
 * What a panel goes on with. Where several recorders have a view of one name, one that lists it late may have another camera for
 * the panel, which must not take the place of the one that the user is watching.
 */
function keepShown({ items }: KZWEB2.View, named: LiveCamera): LiveCamera {
  const shown = PanelStore.getCameraForSlot(live, named.slot);
  const key = shown && getListedKey(shown.camera);
  const isNamed = items.some(
    ({ id, serverInstance, slotIndex }) =>
      slotIndex === named.slot && serverInstance && genServerItemKey(serverInstance, id) === key,
  );
  return shown && isNamed ? shown : named;
}

/** The kind of fisheye view to which a camera's digital presets belong, if it has any. */
const findViewKind = ({ digitalPtzTypes: kinds }: KZWEB2.Camera) =>
  kinds.find((kind, index) => index < 2 && kind !== digitalPtzTypes.normal);

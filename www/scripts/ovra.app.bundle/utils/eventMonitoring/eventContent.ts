import type * as KZWEB2 from '../../../api-v2';
import { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import type { EventContent } from '../../actions/EventMonitoringActions';
import { applyView } from '../../actions/PanelActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { EventTarget } from '../../stores/aggregators/eventLinks';
import { may } from '../../stores/aggregators/may';
import { getViewData } from '../../stores/aggregators/View';
import ViewStore from '../../stores/ViewStore';
import { toCamera } from '../../types/Camera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import { getCameraKey } from '../../types/StoreUtils';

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

/** What a target shows on the live page. */
export function describeTarget(target: Exclude<EventTarget, { kind: 'audio' }>): Description {
  switch (target.kind) {
    case 'view': {
      const { layout, cameras, audio } = applyView(getViewData(live, target.view));
      const parts = cameras.map(({ slot, camera }) => `${slot} ${camera.key}`);
      return {
        content: { panels: { layout, cameras }, audioInput: audio?.source ?? null },
        shown: {
          target: `view ${ViewStore.generateHistoryName(target.view)}`,
          parts: audio ? [...parts, audio.key] : parts,
        },
      };
    }
    case 'tour':
      return { content: { tourId: target.id }, shown: { target: `tour ${target.id}`, parts: [] } };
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

/** The kind of fisheye view to which a camera's digital presets belong, if it has any. */
const findViewKind = ({ digitalPtzTypes: kinds }: KZWEB2.Camera) =>
  kinds.find((kind, index) => index < 2 && kind !== digitalPtzTypes.normal);

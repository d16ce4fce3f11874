import { isEqual, uniqWith } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { DigitalPtzView } from '../../../api-v2/video/DigitalPtzView';
import type { EventContent } from '../../actions/EventMonitoringActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { EventTarget } from '../../stores/aggregators/eventLinks';
import { may } from '../../stores/aggregators/may';
import { findRaiser, isRaiser, type Raiser } from '../../stores/aggregators/raiser';
import PanelStore from '../../stores/PanelStore';
import ViewStore from '../../stores/ViewStore';
import { getListedKey, toCamera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import { genServerItemKey, getCameraKey } from '../../types/StoreUtils';
import { arrangeView } from './arrangeView';

const { live } = PanelGroupTypes;

/** What the live page shows of an event. */
export type Shown = {
  /** What is meant, whichever event calls for it. */
  target: string;
  /** The keys of what could be shown of it. A recorder that answers late adds to them. */
  parts: readonly string[];
  /** Of a view: what has raised the events for which it has been there. */
  raisers?: readonly Raiser[];
};

/** Whether the user may see what an event shows. */
export const mayShow = (target: EventTarget): boolean =>
  target.kind !== 'camera' || may('watch', toCamera(target.camera));

type Description = { content: Omit<EventContent, 'event'>; shown: Shown };

/**
 * What a target shows on the live page.
 *
 * @param event the one that calls for it
 * @param before what an event shows there now, if one does
 */
export function describeTarget(
  target: Exclude<EventTarget, { kind: 'audio' }>,
  event?: KZWEB2.EventMonitorLinkEvent,
  before?: Shown,
): Description {
  switch (target.kind) {
    case 'view': {
      const meant = `view ${target.ownerKey} ${ViewStore.generateHistoryName(target.view)}`;
      const isThere = meant === before?.target;
      const raisers = listRaisers(event, isThere ? before.raisers : []);
      const { layout, cameras: named, audio } = arrangeView(target.view, raisers);
      const cameras = isThere ? named.map((shown) => keepShown(target.view, shown, raisers)) : named;
      const parts = cameras.map(({ slot, camera }) => `${slot} ${getListedKey(camera)}`);
      return {
        content: { panels: { layout, cameras }, audioInput: audio?.source ?? null },
        shown: {
          target: meant,
          parts: audio ? [...parts, audio.key] : parts,
          raisers,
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

/** Nobody waits behind the default link: whatever has happened before it is over. */
function listRaisers(
  event: KZWEB2.EventMonitorLinkEvent | undefined,
  before: readonly Raiser[] = [],
): readonly Raiser[] {
  const isDefault = event?.eventLink?.source?.type === KZWEB2.EventMonitorLinkSourceTypes.Default;
  return uniqWith([...(isDefault ? [] : before), event && findRaiser(event)], isEqual);
}

/**
 * What a panel goes on with. Where several recorders have a view of one name, one that lists it late may have another camera for
 * the panel, which must not take the place of the one that the user is watching, unless it has raised an event.
 */
function keepShown({ items }: KZWEB2.View, named: LiveCamera, raisers: readonly Raiser[]): LiveCamera {
  const shown = PanelStore.getCameraForSlot(live, named.slot);
  const key = shown && getListedKey(shown.camera);
  if (key === getListedKey(named.camera)) return shown ?? named;
  const isNamed = items.some(
    ({ id, serverInstance, slotIndex }) =>
      slotIndex === named.slot && serverInstance && genServerItemKey(serverInstance, id) === key,
  );
  const isNeeded = raisers.some((raiser) => isRaiser(named.camera, raiser));
  return shown && isNamed && !isNeeded ? shown : named;
}

/** The kind of fisheye view to which a camera's digital presets belong, if it has any. */
const findViewKind = ({ digitalPtzTypes: kinds }: KZWEB2.Camera) =>
  kinds.find((kind, index) => index < 2 && kind !== digitalPtzTypes.normal);

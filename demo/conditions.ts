import { mapItemTypes } from '../www/scripts/api-v2/head/itemTypes';
import { triggerState } from '../www/scripts/api-v2/head/states';
import { CLIP_HOUR } from './clips/clips';
import { mapIdOf } from './mapIdOf';
import { headOf } from './ptzHeads';
import { hasTrigger } from './rights';
import type { Camera, Trigger } from './site/records';
import { type Visitor, visibleCameras } from './visitors';

type CameraCondition = { motion: boolean; loss: boolean };

/** What a recorder sees right now, by the ids of its items. */
export type Conditions = {
  cameras: ReadonlyMap<number, CameraCondition>;
  triggers: ReadonlyMap<number, { state: number }>;
  /** A map has what any of its cameras has. */
  maps: ReadonlyMap<string, CameraCondition>;
};

/** A soft trigger goes off by itself after so many milliseconds, unless it is switched on again. */
const TRIGGER_TIME = 5_000;

/** A value of `triggerState`. */
export function stateOf({ switchedOn, staysOn }: Trigger, now: Date): number {
  const isOn = staysOn || (switchedOn !== undefined && now.getTime() - switchedOn.getTime() < TRIGGER_TIME);
  return isOn ? triggerState.on : triggerState.off;
}

/** When the live picture of a camera was taken: a clip shows its own hour over and over. */
export const shownAt = ({ clip }: Camera, time: number) =>
  clip ? CLIP_HOUR.start + (time % CLIP_HOUR.duration) : time;

/** Looks at everything that a visitor may see. */
export async function watch(visitor: Visitor): Promise<Conditions> {
  const { recorder, group, s } = visitor;
  const now = new Date();
  const { motionAt } = await import('./pictures/motion');
  const look = (camera: Camera): [number, CameraCondition] => {
    const { id, scene, hasMotion, hasNoVideo, signal } = camera;
    const loss = hasNoVideo || signal?.lostAt !== undefined;
    const isMoving = headOf(camera)?.positionAt(now.getTime()).isMoving ?? false;
    return [
      id,
      { motion: hasMotion ?? (!loss && (isMoving || motionAt(scene, shownAt(camera, now.getTime())))), loss },
    ];
  };
  const watched = visibleCameras(visitor).filter(({ disabled }) => !disabled);
  const cameras = new Map(watched.map(look));

  const triggers = recorder.triggers.filter(({ id }) => hasTrigger(group, id));
  return {
    cameras,
    triggers: new Map(triggers.map((trigger) => [trigger.id, { state: stateOf(trigger, now) }])),
    maps: new Map(
      recorder.maps.map(({ id, items }) => {
        const onMap = items.flatMap(
          (item) => (item.type === mapItemTypes.camera && cameras.get(item.id)) || [],
        );
        return [
          mapIdOf(s, id),
          { motion: onMap.some(({ motion }) => motion), loss: onMap.some(({ loss }) => loss) },
        ];
      }),
    ),
  };
}

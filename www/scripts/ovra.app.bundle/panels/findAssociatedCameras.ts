import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { nestStreams } from '../stores/camera/cameraRecords';
import type { LiveCamera } from '../types/LiveCamera';

/** What cameras may be associated with: a device with its sound, or a sensor with all that it contains. */
export type AssociationTarget = {
  server: KZWEB2.Server;
  /** Values of `KZWEB2.associationType`: things of other kinds may have the same ids. */
  types: readonly number[];
  ids: readonly ItemId[];
};

/** More pictures would be too small beside what else the page shows. */
const MAX_PRIMARY_CAMERAS = 4;

/**
 * The cameras that a recorder associates with something, each in a panel of its own. Further streams of a camera only go
 * along with it.
 *
 * @param associations in any order: it is that in which the answers have come
 * @param cameras those that the recorder lists now
 */
export function findAssociatedCameras(
  target: Omit<AssociationTarget, 'server'>,
  associations: readonly KZWEB2.Association[],
  cameras: readonly KZWEB2.Camera[],
): readonly LiveCamera[] {
  const isMeant = ({ type, id }: KZWEB2.AssociationItem) =>
    target.types.includes(type) && target.ids.some((each) => `${each}` === `${id}`);
  const ids = new Set(
    associations.filter(({ items }) => items.some(isMeant)).map(({ camera }) => `${camera?.id}`),
  );
  return nestStreams(cameras.filter(({ id }) => ids.has(`${id}`)))
    .slice(0, MAX_PRIMARY_CAMERAS)
    .map((camera, slot) => ({ slot, camera }));
}

import { sortBy } from 'es-toolkit';
import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { itemsOf } from '../actions/AssociationActions';
import { getListingState } from '../actions/listings';
import { nestStreams } from '../stores/camera/cameraRecords';
import { type Camera, recorderCameraOf } from '../types/Camera';
import { getCameraKey } from '../types/StoreUtils';

/** What cameras may be associated with: a device with its sound, or a sensor with all that it contains. */
export type AssociationTarget = {
  server: KZWEB2.Server;
  /** Values of `KZWEB2.associationType`: things of other kinds may have the same ids. */
  types: readonly number[];
  ids: readonly ItemId[];
  /** Those of the ids by which something else may be meant as well. */
  ambiguousIds?: readonly ItemId[];
};

export type AssociatedCamera = {
  camera: Camera;
  /** Whether it may belong to something else, also since its recorder has lately left out what belonged with it. */
  isUncertain: boolean;
};

/** More pictures would be too small beside what else the page shows. */
const MAX_PRIMARY_CAMERAS = 4;

/**
 * The cameras that a recorder associates with something, the uncertain ones last. Further streams of a camera only go along
 * with it.
 *
 * @param associations in any order: it is that in which the answers have come
 * @param cameras those that the recorder lists now
 */
export function findAssociatedCameras(
  { types, ids, ambiguousIds = [] }: Omit<AssociationTarget, 'server'>,
  associations: readonly KZWEB2.Association[],
  cameras: readonly KZWEB2.Camera[],
): readonly AssociatedCamera[] {
  /** The keys of the cameras that belong to any of these. */
  const findRelated = (meant: readonly ItemId[]): ReadonlySet<string> => {
    const isMeant = ({ type, id }: KZWEB2.AssociationItem) => types.includes(type) && includesId(meant, id);
    const related = associations.filter(({ items }) => items.some(isMeant));
    return new Set(related.flatMap(({ camera }) => (camera ? getCameraKey(camera) : [])));
  };
  const related = findRelated(ids);
  const certain = findRelated(ids.filter((id) => !includesId(ambiguousIds, id)));
  const found = nestStreams(cameras.filter((camera) => related.has(getCameraKey(camera))));
  return sortBy(
    found.map((camera) => ({ camera, isUncertain: !certain.has(camera.key) || isDoubted(camera) })),
    ['isUncertain'],
  ).slice(0, MAX_PRIMARY_CAMERAS);
}

function isDoubted(camera: Camera): boolean {
  const source = recorderCameraOf(camera);
  return source !== undefined && getListingState(source.server, itemsOf(source)) === 'doubted';
}

const includesId = (ids: readonly ItemId[], id: ItemId): boolean => ids.some((each) => `${each}` === `${id}`);

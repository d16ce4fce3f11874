import * as KZWEB2 from '../../../api-v2';
import { findById } from '../../../api-v2/server/find';
import { Camera } from '../../types/Camera';
import type { LiveCamera } from '../../types/LiveCamera';

const { audioInput, audioOutput } = KZWEB2.associationType;

/** More pictures would be too small beside what else the page shows. */
const MAX_PRIMARY_CAMERAS = 4;

/**
 * The cameras that a recorder associates with an audio device, each in a panel of its own. Further streams of a camera
 * only go along with it.
 *
 * @param cameras those that the recorder lists now
 */
export function findAssociatedCameras(
  { id }: KZWEB2.AudioDevice,
  associations: readonly KZWEB2.Association[],
  cameras: readonly KZWEB2.Camera[],
): readonly LiveCamera[] {
  const associated = associations
    .filter(({ items }) => items.some((item) => isSound(item) && `${item.id}` === `${id}`))
    .flatMap(({ camera }) => (camera && findById(cameras, camera.id)) ?? []);
  return associated
    .filter(isPrimary)
    .slice(0, MAX_PRIMARY_CAMERAS)
    .map((primary, slot) => {
      const streams = associated.filter(
        (stream) => !isPrimary(stream) && `${stream.parentId}` === `${primary.id}`,
      );
      const children = streams.map((stream) => new Camera(stream));
      return { slot, camera: new Camera(primary, children) };
    });
}

const isSound = ({ type }: KZWEB2.AssociationItem) => type === audioInput || type === audioOutput;
const isPrimary = ({ id, parentId }: KZWEB2.Camera) => `${id}` === `${parentId}`;

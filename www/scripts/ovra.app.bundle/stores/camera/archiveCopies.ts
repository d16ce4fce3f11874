import { isEqual } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import type { ByServer } from './cameraRecords';

type Copies = ByServer<ArchiveCamera>;

/** One copy of each camera on each cloud target. */
export const copyCameras = (
  cameras: readonly KZWEB2.Camera[],
  targetIds: readonly number[],
): ArchiveCamera[] =>
  targetIds.flatMap((id) => cameras.flatMap((camera) => ArchiveCamera.fromCamera(camera, { id }) ?? []));

/** Replaces the copies of a recorder. Gives the very same record when they are the same as before. */
export function withCopies(known: Copies, serverKey: string, copies: readonly ArchiveCamera[]): Copies {
  return isEqual(known[serverKey] ?? [], copies) ? known : { ...known, [serverKey]: copies };
}

import { associationMembers, readAssociation } from '../events/readAssociation';
import { needed, numberOf, type Read, recordOf } from '../request/reading';
import type { Server } from '../Server';
import type { Publication } from './Subscription';

export const listedAssociationRecord = recordOf({ ...associationMembers, cameraId: needed(numberOf) });

/** One for each camera, by their ids. Of two for the same camera, the later one counts. */
export function publishAssociations(
  list: readonly Read<typeof listedAssociationRecord>[],
  recorder: Server,
): Publication[] {
  const byCamera = new Map(list.map((entry) => [entry.cameraId, readAssociation(entry, recorder, null)]));
  return [...byCamera].sort(([one], [other]) => one - other);
}

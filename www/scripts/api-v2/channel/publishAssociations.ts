import { type AssociationReply, readAssociation } from '../events/readAssociation';
import type { ItemId } from '../ItemId';
import { wholeNumberOf } from '../request/call';
import type { Server } from '../Server';
import type { Publication } from './Subscription';

export type ListedAssociation = AssociationReply & { cameraId: ItemId };

/** One for each camera, by their ids. Of two for the same camera, the later one counts. */
export function publishAssociations(list: readonly ListedAssociation[], recorder: Server): Publication[] {
  const byCamera = new Map(
    list.map((entry) => [wholeNumberOf(entry.cameraId), readAssociation(entry, recorder, null)]),
  );
  return [...byCamera].sort(([one], [other]) => one - other);
}

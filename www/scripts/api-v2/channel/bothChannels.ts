/** What the socket publishes and the polls are answered in the same form. Polls load without all other forms. */
import { type AssociationReply, readAssociation } from '../events/readAssociation';
import type { ItemId } from '../ItemId';
import { wholeNumberOf } from '../request/call';
import type { Server } from '../Server';
import { formatOsdInfo, type OsdRecord } from '../util/osdInfo';
import type { Publication } from './Subscription';

export type OsdReply = { cameraId: ItemId; osdInfo: Partial<OsdRecord> };
export type ListedAssociation = AssociationReply & { cameraId: ItemId };

export const readOsd = ({ osdInfo, cameraId }: OsdReply) => ({ osdInfo: formatOsdInfo(osdInfo), cameraId });

/** One for each camera, by their ids. Of two for the same camera, the later one counts. */
export function publishAssociations(list: readonly ListedAssociation[], recorder: Server): Publication[] {
  const byCamera = new Map(
    list.map((entry) => [wholeNumberOf(entry.cameraId), readAssociation(entry, recorder, null)]),
  );
  return [...byCamera].sort(([one], [other]) => one - other);
}

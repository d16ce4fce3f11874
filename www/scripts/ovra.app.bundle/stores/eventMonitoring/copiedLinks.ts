import { uniqBy } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { groupBy } from '../../../api-v2/util/groupBy';
import { hasRealSource } from '../../libs/PushNotifyUtils';
import { getLinkSideSerial } from './linkSides';

/*
 * Recorders that were set up from one configuration may have links of the same GUIDs. A profile has each GUID once. Events are told
 * apart by the serial numbers of the recorders on which their links begin.
 */

type Profile = KZWEB2.EventMonitorProfile;
type Link = KZWEB2.EventMonitorLink;

/** Tells a link from its copies on other recorders. */
export const getLinkIdentity = (link: Link | null): string =>
  `${link?.guid}\n${getLinkSideSerial(link?.source)}`;

/** Whether a link begins on the recorder of a serial number. One that is unknown, and so empty, may be any. */
export function beginsOn(source: Link['source'], serial: string): boolean {
  const own = getLinkSideSerial(source);
  return own === serial || own === '' || serial === '';
}

/** Whether two links are the same, and not copies on two recorders. One of an unknown recorder is the same as all its copies. */
export const isSameOrigin = (one: Link | null, other: Link | null): boolean =>
  one?.guid === other?.guid && beginsOn(one?.source ?? null, getLinkSideSerial(other?.source));

/** Finds links by their GUIDs and the serial numbers of the recorders on which they begin. */
export function indexLinks(links: readonly Link[]): (guid: string, serial: string) => Link | undefined {
  const byGuid = groupBy(links, ({ guid }) => guid);
  return (guid, serial) => byGuid.get(guid)?.find((link) => beginsOn(link.source, serial));
}

/** The links of a merged profile, and their copies on other recorders. */
export function withCopies(
  { name, events }: Profile,
  fetched: Readonly<Record<string, readonly Profile[]>>,
): readonly Link[] {
  const find = indexLinks(events);
  const listed = Object.values(fetched).flatMap((profiles) => profiles.filter((each) => each.name === name));
  const copies = listed
    .flatMap((profile) => profile.events)
    .filter((link) => hasRealSource(link) && !find(link.guid, getLinkSideSerial(link.source)));
  return copies.length === 0 ? events : [...events, ...uniqBy(copies, getLinkIdentity)];
}

import { isEqual } from 'es-toolkit';
import * as KZWEB2 from '../../../api-v2';
import { getLinkSideKey } from './linkSides';

type Profile = KZWEB2.EventMonitorProfile;
type Link = KZWEB2.EventMonitorLink;

/**
 * The profiles of all recorders, each name once. A link that several recorders list takes from each the side that the
 * others lack, since a recorder knows only its own. What was fetched stays as it is.
 *
 * @param fetched by server key
 */
export function mergeProfiles(fetched: Readonly<Record<string, readonly Profile[]>>): readonly Profile[] {
  const merged = new Map<string, Profile>();
  for (const profile of Object.values(fetched).flat()) {
    const known = merged.get(profile.name);
    if (known) addLinks(known, profile.events);
    else merged.set(profile.name, cloneProfile(profile));
  }
  return [...merged.values()];
}

function cloneProfile(profile: Profile): Profile {
  const clone = Object.assign(new KZWEB2.EventMonitorProfile(), profile, { events: [] });
  addLinks(clone, profile.events);
  return clone;
}

function addLinks(profile: Profile, links: readonly Link[]): void {
  const known = new Map(profile.events.map((link) => [link.guid, link]));
  for (const link of links) {
    const merged = known.get(link.guid);
    if (!merged) {
      const clone = Object.assign(new KZWEB2.EventMonitorLink(), link, { profile });
      known.set(link.guid, clone);
      profile.events.push(clone);
      continue;
    }
    if (!hasType(merged.source) && hasType(link.source)) {
      merged.source = link.source;
      merged.service = link.service; // it watches the source, so it is asked about the link
    }
    if (!hasType(merged.target) && hasType(link.target)) merged.target = link.target;
  }
}

/**
 * What triggers each link, by its GUID. A recorder that several web services list gives a link several sources: each names
 * the recorder as one of them knows it, and any of these can tell of the link's events.
 *
 * @param fetched by server key
 */
export function listSources(
  fetched: Readonly<Record<string, readonly Profile[]>>,
): ReadonlyMap<string, readonly KZWEB2.EventMonitorLinkSource[]> {
  const sources = new Map<string, KZWEB2.EventMonitorLinkSource[]>();
  for (const { guid, source } of Object.values(fetched).flatMap(getLinks)) {
    if (!source || !hasType(source)) continue;
    const known = sources.get(guid);
    if (!known) sources.set(guid, [source]);
    else if (!known.some((each) => getLinkSideKey(each) === getLinkSideKey(source))) known.push(source);
  }
  return sources;
}

const getLinks = (profiles: readonly Profile[]) => profiles.flatMap(({ events }) => events);

/** A side that the web service doesn't know comes as one of no type. */
const hasType = (side: { type: number } | null) =>
  side !== null && side.type !== KZWEB2.EventMonitorLinkSourceTypes.None;

/** Whether two lists of a recorder say the same. Its session, by which they name it, may be another one by now. */
export const isSameList = (one: readonly Profile[] | undefined, other: readonly Profile[]): boolean =>
  one !== undefined && isEqual(one.map(describeProfile), other.map(describeProfile));

const describeProfile = ({ events, service: _, ...profile }: Profile) => ({
  ...profile,
  events: events.map(describeLink),
});

/** Whether nothing that a link says has changed, down to the name of its profile. */
export const isSameLink = (one: Link, other: Link): boolean =>
  one.profile?.name === other.profile?.name && isEqual(describeLink(one), describeLink(other));

const describeLink = ({ source, target, service: _service, profile: _profile, ...link }: Link) => ({
  ...link,
  source: source && { ...source, server: getLinkSideKey(source) },
  target: target && { ...target, server: getLinkSideKey(target) },
});

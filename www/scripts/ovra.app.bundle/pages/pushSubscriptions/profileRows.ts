import type * as KZWEB2 from '../../../api-v2';
import { iconForType } from '../../common/icons/iconForType';
import { matchesText } from '../../common/list/listState';
import { filterProfilesForPushNotify, hasRealSource } from '../../libs/PushNotifyUtils';
import type { ListSortType } from '../../libs/SortUtils';
import {
  findSourceKind,
  findTargetKind,
  getSourceNameForLink,
  getSourceString,
  getTargetNameForLink,
  getTargetString,
} from '../../stores/aggregators/EventMonitorUtils';
import { reachesPhone } from '../../stores/aggregators/reachesPhone';
import EventMonitoringStore from '../../stores/EventMonitoringStore';
import { findLinkOffer } from '../../stores/pushNotifications/listLinkOffers';
import { SUBSCRIBED } from './subscriptionChoices';

/** What a row shows of a link. */
export type DescribedLink = {
  guid: string;
  /** What triggers it, and what it then shows or does. */
  lines: readonly string[];
  isDisabled: boolean;
};

/** What a row shows of a profile. There is one of each name. */
export type DescribedProfile = {
  name: string;
  lines: readonly string[];
  icon: string;
  /** Whether any of its web services can't reach this phone. */
  hasUnreachable: boolean;
  /** None of its links can be had, since they can't. */
  isDisabled: boolean;
  links: readonly DescribedLink[];
};

/** The profiles of a list for what the user has chosen there. */
export function getProfiles(
  selection: string,
  ticked: ReadonlySet<string>,
  sort?: ListSortType,
): readonly DescribedProfile[] {
  const profiles = filterProfilesForPushNotify(EventMonitoringStore.getProfiles(sort)).map(describeProfile);
  return selection === SUBSCRIBED.key ? profiles.filter((profile) => hasTicked(profile, ticked)) : profiles;
}

export const hasTicked = ({ links }: DescribedProfile, ticked: ReadonlySet<string>): boolean =>
  links.some(({ guid }) => ticked.has(guid));

/** Whether the row of a profile, or of one of its links, shows a text. */
export const profileContainsText = ({ lines, links }: DescribedProfile, text: string): boolean =>
  [lines, ...links.map((link) => link.lines)].some((texts) => matchesText(texts, text));

function describeProfile({
  name,
  service,
  description,
  type,
  events,
}: KZWEB2.EventMonitorProfile): DescribedProfile {
  const links = events.map(describeLink);
  const hasUnreachable = events.some((link) => !reachesPhone(link.service));
  return {
    name,
    lines: [name, service?.name ?? '', ...(description ? [description] : [])],
    icon: iconForType(type),
    hasUnreachable,
    isDisabled: hasUnreachable && links.every(({ isDisabled }) => isDisabled),
    links,
  };
}

function describeLink(link: KZWEB2.EventMonitorLink): DescribedLink {
  const { guid, source, target } = link;
  const sourceName = getSourceNameForLink(source);
  const lines = [
    getSourceString(source, sourceName),
    getTargetString(target?.type, getTargetNameForLink(link)),
  ];
  const isUnknown = !(sourceName || findSourceKind(source)) || !findTargetKind(target?.type);
  const isDisabled = isUnknown || !hasRealSource(link) || !findLinkOffer(link);
  return { guid, lines, isDisabled };
}

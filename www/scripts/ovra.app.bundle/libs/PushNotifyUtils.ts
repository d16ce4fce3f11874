import * as KZWEB2 from '../../api-v2';

const sources = KZWEB2.EventMonitorLinkSourceTypes;
const targets = KZWEB2.EventMonitorLinkTargetTypes;

type Link = KZWEB2.EventMonitorLink;

const hasTarget = ({ target }: Link, ...others: readonly number[]) =>
  target !== null && ![targets.None, ...others].includes(target.type);

/** Whether something triggers the link. The default link of a profile shows what is seen when nothing has happened. */
export const hasRealSource = ({ source }: Link): boolean =>
  source !== null && source.type !== sources.None && source.type !== sources.Default;

/** The profiles with a link that a phone can be notified of. */
export const filterProfilesForPushNotify = (
  profiles: readonly KZWEB2.EventMonitorProfile[],
): readonly KZWEB2.EventMonitorProfile[] =>
  profiles.filter(({ events }) => events.some((link) => hasRealSource(link) && hasTarget(link)));

/** Leaves out the links that would ring a phone for nothing to see. For when a whole profile is ticked. */
export const removeAnnoyingLinks = (links: readonly Link[]): readonly Link[] =>
  links.filter(
    (link) =>
      link.source !== null &&
      link.source.type !== sources.None &&
      hasTarget(link, targets.Log, targets.Sound),
  );

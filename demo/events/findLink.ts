import type { Site } from '../Site';
import type { Link, Profile } from '../site/incidents';

type FoundLink = {
  link: Link;
  profile: Profile;
  /** The recorder of the link's source, which needn't be the one that holds the profile. */
  recorder: number;
};

/** A link of event monitoring, on whichever recorder it lies. */
export function findLink({ recorders }: Pick<Site, 'recorders'>, guid: string): FoundLink | undefined {
  for (const { id, profiles } of recorders) {
    for (const profile of profiles) {
      const link = profile.events.find((known) => known.guid === guid);
      if (link) return { link, profile, recorder: link.source?.recorder ?? id };
    }
  }
  return undefined;
}

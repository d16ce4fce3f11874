import { useEffect } from 'react';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { ListHeader } from '../../common/list/ListHeader';
import { showLists } from '../../utils/showLists';
import { PushNotifyProfileListItem } from './PushNotifyProfileListItem';
import { PushNotifyProfilesListErrorItem } from './PushNotifyProfilesListErrorItem';
import { PushNotifyProfilesListEventLinkItem } from './PushNotifyProfilesListEventLinkItem';
import { type DescribedLink, type DescribedProfile, hasTicked } from './profileRows';
import { SUBSCRIPTION_CHOICES } from './subscriptionChoices';

type PushNotifyProfilesListProps = {
  id: string;
  /** Those that the filter text leaves. */
  profiles: readonly DescribedProfile[];
  /** How many there are without it. */
  total: number;
  ticked: ReadonlySet<string>;
  onProfileTap: (profile: DescribedProfile, isTicked: boolean) => void;
  onEventTap: (guid: string, isTicked: boolean) => void;
};

type ProfileRow = ListEntry<{
  profile: DescribedProfile;
  selected: boolean;
  onTap: PushNotifyProfilesListProps['onProfileTap'];
}>;

type LinkRow = ListEntry<{
  link: DescribedLink;
  selected: boolean;
  onTap: PushNotifyProfilesListProps['onEventTap'];
}>;

export const getProfileRowKey = ({ name }: DescribedProfile): string => `event-monitor-profile-${name}`;

/** The profiles of all recorders, with the links of each below it, to be ticked. */
export function PushNotifyProfilesList({
  id,
  profiles,
  total,
  ticked,
  onProfileTap,
  onEventTap,
}: PushNotifyProfilesListProps) {
  useEffect(() => showLists([EventMonitoringActions.fetchProfiles]), []);
  const header = (
    <ListHeader
      id={id}
      displayed={profiles.length}
      total={total}
      texts={{
        filteredContent: KZ._('Displaying {0} of {1} profiles.'),
        totalContent: KZ._('Displaying {0} profiles.'),
        totalContentSingle: KZ._('Displaying {0} profile.'),
      }}
      selections={SUBSCRIPTION_CHOICES}
    />
  );
  const toLinkRow = (link: DescribedLink): LinkRow => ({
    key: `event-monitor-profile-event-link-${link.guid}`,
    content: drawLink,
    link,
    selected: ticked.has(link.guid),
    onTap: onEventTap,
  });
  const items = profiles.map(
    (profile): ProfileRow => ({
      key: getProfileRowKey(profile),
      content: drawProfile,
      profile,
      selected: hasTicked(profile, ticked),
      onTap: onProfileTap,
      children: profile.links.map(toLinkRow),
    }),
  );
  return (
    <List id={id} header={header} items={items} noItems={<PushNotifyProfilesListErrorItem total={total} />} />
  );
}

const drawProfile: ProfileRow['content'] = ({ profile, selected, onTap }) => (
  <PushNotifyProfileListItem profile={profile} selected={selected} onTap={onTap} />
);

const drawLink: LinkRow['content'] = ({ link, selected, onTap }) => (
  <PushNotifyProfilesListEventLinkItem link={link} selected={selected} onTap={onTap} />
);

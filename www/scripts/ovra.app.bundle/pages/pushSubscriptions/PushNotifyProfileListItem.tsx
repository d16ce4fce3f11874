import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import type { DescribedProfile } from './profileRows';

type PushNotifyProfileListItemProps = {
  profile: DescribedProfile;
  /** Whether any of its links is ticked. */
  selected: boolean;
  onTap: (profile: DescribedProfile, isSelected: boolean) => void;
};

/** A profile, of which a tap ticks the links, or none. */
export const PushNotifyProfileListItem = ({ profile, selected, onTap }: PushNotifyProfileListItemProps) => (
  <ListItem
    left={<ListIconPrimary icon={profile.icon} />}
    lines={profile.lines}
    selected={selected}
    isOn={selected}
    disabled={profile.isDisabled}
    onTap={() => onTap(profile, selected)}
  />
);

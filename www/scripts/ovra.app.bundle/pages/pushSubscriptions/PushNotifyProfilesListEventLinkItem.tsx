import { ListItem } from '../../common/list/ListItem';
import type { DescribedLink } from './profileRows';
import { TickBox } from './TickBox';

type PushNotifyProfilesListEventLinkItemProps = {
  link: DescribedLink;
  /** The name of its profile. */
  profile: string;
  selected: boolean;
  onTap: (guid: string, profile: string, isSelected: boolean) => void;
};

/** A link of a profile, which a tap ticks. */
export const PushNotifyProfilesListEventLinkItem = ({
  link: { guid, lines, isDisabled },
  profile,
  selected,
  onTap,
}: PushNotifyProfilesListEventLinkItemProps) => (
  <ListItem
    lines={lines}
    right={<TickBox selected={selected && !isDisabled} />}
    selected={selected}
    isOn={selected && !isDisabled}
    disabled={isDisabled}
    onTap={() => onTap(guid, profile, selected)}
  />
);

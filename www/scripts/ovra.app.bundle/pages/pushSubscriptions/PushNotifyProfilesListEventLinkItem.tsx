import { ListItem } from '../../common/list/ListItem';
import textStyles from '../../common/texts.module.css';
import styles from './PushNotifyProfilesListEventLinkItem.module.css';
import type { DescribedLink } from './profileRows';
import { TickBox } from './TickBox';

type PushNotifyProfilesListEventLinkItemProps = {
  link: DescribedLink;
  selected: boolean;
  onTap: (guid: string, isSelected: boolean) => void;
};

/** A link of a profile, which a tap ticks. What tells it from others stands at the end of its lines, so none is cut. */
export const PushNotifyProfilesListEventLinkItem = ({
  link: { guid, lines, isDisabled },
  selected,
  onTap,
}: PushNotifyProfilesListEventLinkItemProps) => (
  <ListItem
    left={<span className={styles.start} />}
    lines={lines.map((line, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a line has nothing but its place.
      <span key={index} className={textStyles.threeLines}>
        {line}
      </span>
    ))}
    right={<TickBox selected={selected && !isDisabled} />}
    selected={selected}
    isOn={selected && !isDisabled}
    disabled={isDisabled}
    onTap={() => onTap(guid, selected)}
  />
);

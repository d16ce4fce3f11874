import { useHold } from '../../common/gestures/useHold';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';

type ActionItemProps = {
  /** One of the values of `Icons`. */
  icon: string;
  title: string;
  onTap?: () => void;
  /** For what acts while it is held, in place of `onTap`, together with `onPressUp`. */
  onPress?: () => void;
  onPressUp?: () => void;
};

/** Something that can be done with an audio device. */
export function ActionItem({ icon, title, onTap, onPress, onPressUp }: ActionItemProps) {
  const { holdProps } = useHold({ onPress, onPressUp, handlessPress: 'until the next' });
  return (
    <ListItem
      left={<ListIconPrimary icon={icon} />}
      lines={[title]}
      onTap={onTap}
      holdProps={onPress && holdProps}
    />
  );
}

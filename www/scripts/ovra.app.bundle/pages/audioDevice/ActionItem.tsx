import { useId } from 'react';
import { useHold } from '../../common/gestures/useHold';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import styles from './ActionItem.module.css';

type ActionItemProps = {
  /** One of the values of `Icons`. */
  icon: string;
  title: string;
  /** What has come of it, where that isn't what the title says. */
  state?: string;
  onTap?: () => void;
  /** For what acts while it is held, in place of `onTap`, together with `onPressUp`. */
  onPress?: () => void;
  onPressUp?: () => void;
};

/** Something that can be done with an audio device. */
export function ActionItem({ icon, title, state, onTap, onPress, onPressUp }: ActionItemProps) {
  const { holdProps } = useHold({ onPress, onPressUp, handlessPress: 'until the next' });
  const stateId = useId();
  return (
    <ListItem
      left={<ListIconPrimary icon={icon} />}
      lines={[title]}
      right={
        state && (
          <span id={stateId} className={styles.state}>
            {state}
          </span>
        )
      }
      describedBy={state && stateId}
      onTap={onTap}
      holdProps={onPress && holdProps}
    />
  );
}

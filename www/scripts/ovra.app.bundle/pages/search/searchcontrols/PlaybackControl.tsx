import type { ReactNode } from 'react';
import { IconButton } from '../../../common/buttons/IconButton';
import { Icon } from '../../../common/icons/Icon';
import { classNames } from '../../../libs/classNames';
import styles from './PlaybackControls.module.css';

type PlaybackControlProps = {
  /** One of the values of `Icons`. */
  icon: string;
  /** What it does, for a screen reader. */
  label: string;
  /** Whether it is the one that matters most. */
  active?: boolean;
  disabled?: boolean;
  badge?: ReactNode;
  onTap?: () => void;
};

/** One of the round buttons by which a recording is played. */
export const PlaybackControl = ({
  icon,
  label,
  active = false,
  disabled,
  badge,
  onTap,
}: PlaybackControlProps) => (
  <>
    <IconButton
      label={label}
      className={classNames(styles.control, active && styles.active)}
      disableAction={active}
      disabled={disabled}
      onTap={onTap}
    >
      <Icon icon={icon} className={styles.icon} />
    </IconButton>
    {badge}
  </>
);

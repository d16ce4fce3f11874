import { IconButton } from '../common/buttons/IconButton';
import { Icon } from '../common/icons/Icon';
import styles from './EventMonitorBarButtons.module.css';

type EventMonitorBarIconButtonProps = {
  /** One of the values of `Icons`. */
  icon: string;
  /** The name that a screen reader says. */
  label: string;
  disabled?: boolean;
  onTap?: () => void;
};

/** A round button of the bar that steers event monitoring. */
export const EventMonitorBarIconButton = ({
  icon,
  label,
  disabled = false,
  onTap,
}: EventMonitorBarIconButtonProps) => (
  <IconButton label={label} disabled={disabled} disableAction={disabled} onTap={() => onTap?.()}>
    <Icon icon={icon} className={styles.icon} />
  </IconButton>
);

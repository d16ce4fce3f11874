import { Icon } from '../common/icons/Icon';
import styles from './ToolbarIcon.module.css';

export type ToolbarIconProps = {
  /** One of the values of `Icons`. */
  icon: string;
  disabled?: boolean;
};

/** The white pictogram of a tool bar item. */
export const ToolbarIcon = ({ icon }: ToolbarIconProps) => <Icon icon={icon} className={styles.icon} />;

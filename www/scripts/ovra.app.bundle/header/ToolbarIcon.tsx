import { Icon } from '../common/icons/Icon';
import styles from './ToolbarIcon.module.css';

type ToolbarIconProps = {
  /** One of the values of `Icons`. */
  icon: string;
  disabled?: boolean;
};

/** The pictogram of a tool bar item, in the colour of the bar's texts. */
export const ToolbarIcon = ({ icon, disabled = false }: ToolbarIconProps) => (
  <Icon icon={icon} className={disabled ? styles.disabled : undefined} />
);

import { Icon } from '../../common/icons/Icon';
import styles from './ActionMenuItemIcon.module.css';

type ActionMenuItemIconProps = {
  /** One of the values of `Icons`. */
  icon: string;
  display?: boolean;
  /** What the icon stands for is in use. */
  present?: boolean;
  on?: boolean;
  alerted?: boolean;
  alarmed?: boolean;
};

/** The icon of an action, in the colour of the gravest state. */
export function ActionMenuItemIcon({ icon, display = true, ...states }: ActionMenuItemIconProps) {
  if (!display) return null;
  const state = (['alarmed', 'alerted', 'on', 'present'] as const).find((name) => states[name]);
  return <Icon icon={icon} className={state && styles[state]} />;
}

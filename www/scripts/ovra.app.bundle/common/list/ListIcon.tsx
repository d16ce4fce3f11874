import { classNames } from '../../libs/classNames';
import { Icon } from '../icons/Icon';
import styles from './ListIcon.module.css';

export type ListIconProps = {
  /** One of the values of `Icons`. */
  icon: string;
  /** Green: it is switched on. */
  on?: boolean;
  /** Yellow, and outweighs `on`. */
  alerted?: boolean;
  /** Red, and outweighs both. */
  alarmed?: boolean;
  className?: string;
};

/** A glyph in a row. */
export const ListIcon = ({ icon, on, alerted, alarmed, className }: ListIconProps) => (
  <Icon
    icon={icon}
    className={classNames(
      styles.icon,
      alarmed ? styles.alarmed : alerted ? styles.alerted : on && styles.on,
      className,
    )}
  />
);

/** The large glyph before the lines of a row. */
export const ListIconPrimary = ({ className, ...others }: ListIconProps) => (
  <ListIcon {...others} className={classNames(styles.primary, className)} />
);

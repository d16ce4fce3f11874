import { classNames } from '../../libs/classNames';
import styles from './Badge.module.css';

type BadgeProps = {
  /** Without one the badge is a plain dot. */
  count?: number;
  className?: string;
};

/** A red mark in the corner of its positioned container: something waits there. */
export const Badge = ({ count, className }: BadgeProps) => (
  <span
    className={classNames(styles.badge, className)}
    data-large={(count !== undefined && count > 99) || undefined}
  >
    {count}
  </span>
);

import { classNames } from '../../libs/classNames';
import styles from './Badge.module.css';

type BadgeProps = {
  /** Without one the badge is a plain dot. */
  count?: number;
  className?: string;
};

/** A red mark in the corner of its positioned container: something waits there. A count of 0 is grey. */
export const Badge = ({ count, className }: BadgeProps) => (
  <span
    className={classNames(styles.badge, className)}
    data-none={count === 0 || undefined}
    data-large={(count !== undefined && count > 99) || undefined}
  >
    {count}
  </span>
);

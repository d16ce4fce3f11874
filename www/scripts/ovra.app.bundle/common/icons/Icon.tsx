import type { CSSProperties } from 'react';
import { classNames } from '../../libs/classNames';
import styles from './Icon.module.css';

type IconProps = {
  /** One of the values of `Icons`. */
  icon: string;
  className?: string;
  style?: CSSProperties;
};

/** A pictogram with the free space that makes it as large as a finger needs. What it means, the control around it says. */
export const Icon = ({ icon, className, style }: IconProps) => (
  <span className={classNames(styles.icon, className)} style={style} aria-hidden="true">
    {icon}
  </span>
);

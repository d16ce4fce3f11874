import type { ReactNode } from 'react';
import { classNames } from '../libs/classNames';
import styles from './Toolbar.module.css';
import { ToolbarItems } from './ToolbarItems';
import { ToolbarTitle } from './ToolbarTitle';

export type ToolbarProps = {
  /** Tool bar items, each with a key that is unique within the bar. Empty entries are skipped. */
  left?: readonly ReactNode[];
  right?: readonly ReactNode[];
  title?: string;
  /** Black instead of the accent colour, for the one panel that is in focus. */
  focus?: boolean;
  className?: string;
};

/** The bar at the top of a page. */
export const Toolbar = ({ left, right, title, focus = false, className }: ToolbarProps) => (
  <div className={classNames(styles.toolbar, className)} data-focus={focus || undefined}>
    <ToolbarItems className={styles.left}>{left}</ToolbarItems>
    <ToolbarTitle content={title} />
    <ToolbarItems className={styles.right}>{right}</ToolbarItems>
  </div>
);

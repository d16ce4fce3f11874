import type { ReactNode } from 'react';
import { classNames } from '../libs/classNames';
import styles from './ToolbarItems.module.css';

export type ToolbarItemsProps = { children?: ReactNode; className?: string };

/** A group of tool bar items. Those that don't fit go into the menu "More Items". */
export const ToolbarItems = ({ children, className }: ToolbarItemsProps) => (
  <div className={classNames(styles.items, className)}>{children}</div>
);

/*
 * Puts its children in a span that bears the turning style, along with the caller's class, if any.
 */
import type { ReactNode } from 'react';
import { classNames } from '../../libs/classNames';
import styles from './Rotator.module.css';

type RotatorProps = { children: ReactNode; className?: string };

/** Keeps an icon turning slowly. */
export const Rotator = ({ children, className }: RotatorProps) => (
  <span className={classNames(styles.rotator, className)}>{children}</span>
);

import type { ReactNode } from 'react';
import { classNames } from '../../libs/classNames';
import styles from './Header.module.css';

type HeaderProps = { children: ReactNode; className?: string };

/** The heading of a section, in capitals. */
export const Header = ({ children, className }: HeaderProps) => (
  <h2 className={classNames(styles.header, className)}>{children}</h2>
);

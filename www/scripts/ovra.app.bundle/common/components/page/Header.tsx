import type { ReactNode } from 'react';
import { classNames } from '../../../libs/classNames';
import styles from './Header.module.css';

type HeaderProps = { children?: ReactNode; className?: string };

/** The place of a page's tool bar. */
export const Header = ({ children, className }: HeaderProps) => (
  <header className={classNames(styles.header, className)}>{children}</header>
);

import type { ReactNode } from 'react';
import { classNames } from '../../../libs/classNames';
import styles from './Footer.module.css';

type FooterProps = { children?: ReactNode; className?: string };

/** The place of what stays in reach below the content of a page. */
export const Footer = ({ children, className }: FooterProps) => (
  <footer className={classNames(styles.footer, className)}>{children}</footer>
);

import type { ReactNode } from 'react';
import { classNames } from '../../libs/classNames';
import { Header } from './Header';
import styles from './PageSection.module.css';

type PageSectionProps = {
  /** Translated or not. */
  header?: string;
  children?: ReactNode;
  className?: string;
};

/** A group of rows on a page of settings. */
export const PageSection = ({ header, children, className }: PageSectionProps) => (
  <section className={classNames(styles.section, className)}>
    {header && <Header className={styles.header}>{KZ._(header)}</Header>}
    {children}
  </section>
);

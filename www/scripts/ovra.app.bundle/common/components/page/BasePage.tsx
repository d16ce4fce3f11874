import type { ReactElement, ReactNode } from 'react';
import { classNames } from '../../../libs/classNames';
import styles from './BasePage.module.css';
import { Footer } from './Footer';
import { Header } from './Header';

export type BasePageProps = {
  children: ReactNode;
  /** Normally a tool bar. */
  header?: ReactNode;
  footer?: ReactElement;
  /** Style sheets of pages can select on it: `[data-page='live']`. */
  pageName?: string;
  /** Set where a swipe to the right must not open the navigation drawer. */
  disableSwipe?: boolean;
  className?: string;
};

/** The frame of every page: a tool bar, the content, which takes all the room that is left, and a footer. */
export const BasePage = ({ children, header, footer, pageName, className }: BasePageProps) => (
  <div className={classNames(styles.page, className)} data-page={pageName}>
    {header && <Header className={styles.bar}>{header}</Header>}
    <div className={styles.content}>{children}</div>
    {footer && <Footer className={styles.bar}>{footer}</Footer>}
  </div>
);

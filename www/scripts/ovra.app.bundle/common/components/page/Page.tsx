import { Scrollbars } from '../Scrollbars';
import { BasePage, type BasePageProps } from './BasePage';
import styles from './Page.module.css';

/** A page whose content scrolls when it is longer than the screen. */
export const Page = ({ children, ...frame }: BasePageProps) => (
  <BasePage {...frame}>
    <Scrollbars className={styles.content}>{children}</Scrollbars>
  </BasePage>
);

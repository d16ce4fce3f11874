import type { ReactNode } from 'react';
import { Scrollbars } from '../Scrollbars';
import { BasePage, type BasePageProps } from './BasePage';
import styles from './SplitPage.module.css';
import { useWideScreen } from './screenSizes';

type SplitPageProps = BasePageProps & {
  /** Where the user has come from. It scrolls by itself. */
  list: ReactNode;
  /** What the content is about. Another one begins at its top. */
  contentKey?: string;
};

/** A page that scrolls and, on a wide screen, has the list at its side from which it was opened. */
export const SplitPage = ({ list, contentKey, children, ...frame }: SplitPageProps) => (
  <BasePage {...frame}>
    <div className={styles.split}>
      {useWideScreen() && <div className={styles.list}>{list}</div>}
      <div className={styles.details}>
        <Scrollbars key={contentKey} className={styles.scroller}>
          {children}
        </Scrollbars>
      </div>
    </div>
  </BasePage>
);

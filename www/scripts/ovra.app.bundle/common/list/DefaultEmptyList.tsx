import type { ReactNode } from 'react';
import textStyles from '../texts.module.css';
import styles from './DefaultEmptyList.module.css';

type DefaultEmptyListProps = {
  /** Untranslated, as the body. */
  header?: string;
  body?: string;
  /** What helps. */
  children?: ReactNode;
};

/** Says that a list has nothing to show. */
export const DefaultEmptyList = ({
  header = KZ.N_('No Available Items'),
  body = KZ.N_('There are no items available for the current selection.'),
  children,
}: DefaultEmptyListProps) => (
  <div className={styles.empty}>
    <p className={styles.header}>{KZ._(header)}</p>
    <p className={textStyles.sixLines}>{KZ._(body)}</p>
    {children}
  </div>
);

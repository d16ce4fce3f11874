import type { ReactNode } from 'react';
import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import styles from './Summary.module.css';

/** Says in a few lines what a page is about. The first one weighs most. */
export const Summary = ({ lines }: { lines: readonly ReactNode[] }) => (
  <div className={styles.summary}>
    {lines.map((line, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a line has nothing but its place.
      <p key={index} className={classNames(textStyles.oneLine, styles.line)}>
        {line}
      </p>
    ))}
  </div>
);

import type { ReactNode } from 'react';
import styles from './StatusLine.module.css';

export type Tone = 'good' | 'attention' | 'bad';

/** How something is doing, in words and in the colour that says the same. */
export const StatusLine = ({ tone, children }: { tone: Tone; children: ReactNode }) => (
  <span className={styles.status} data-tone={tone}>
    {children}
  </span>
);

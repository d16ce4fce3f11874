import type { ReactNode } from 'react';
import styles from './Sample.module.css';

export type SampleProps = {
  /** The state that is shown. */
  name: string;
  /** Black as video, or the colour of the tool bar, for what is made to lie there. */
  on?: 'page' | 'bar' | 'video';
  /** Takes the whole width, for what stretches. */
  wide?: boolean;
  children: ReactNode;
};

/** A widget in one state, with the name of the state. */
export const Sample = ({ name, on = 'page', wide = false, children }: SampleProps) => (
  <figure className={styles.sample} data-wide={wide || undefined}>
    <figcaption>{name}</figcaption>
    <div className={styles.place} data-on={on}>
      {children}
    </div>
  </figure>
);

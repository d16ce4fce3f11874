import type { ReactNode } from 'react';
import styles from './Samples.module.css';

type SamplesProps = { title: string; children: ReactNode };

/** The states of one widget side by side. */
export const Samples = ({ title, children }: SamplesProps) => (
  <section className={styles.samples}>
    <h2>{title}</h2>
    <div>{children}</div>
  </section>
);

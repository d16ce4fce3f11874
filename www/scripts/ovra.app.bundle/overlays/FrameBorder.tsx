import type { ReactNode } from 'react';
import styles from './FrameBorder.module.css';
import type { FrameBorderColor } from './FrameBorderColors';

type FrameBorderProps = { color?: FrameBorderColor; children?: ReactNode };

/** A frame over a panel, or over a whole group. It moves nothing of what lies inside. */
export const FrameBorder = ({ color, children }: FrameBorderProps) => (
  <>
    {color && <div className={styles.frame} data-color={color} />}
    {children}
  </>
);

import type { ReactNode } from 'react';
import styles from './FrameBorder.module.css';
import type { FrameBorderColor } from './FrameBorderColors';

type FrameBorderProps = { color?: FrameBorderColor; children?: ReactNode };

/**
 * A frame over a panel, or over a whole group. It moves nothing of what lies inside, and is hidden by none of it, such as
 * a bar along an edge.
 */
export const FrameBorder = ({ color, children }: FrameBorderProps) => (
  <>
    {children}
    {color && <div className={styles.frame} data-color={color} />}
  </>
);

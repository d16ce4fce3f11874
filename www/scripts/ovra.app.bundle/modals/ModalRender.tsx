/*
 * Wraps a modal's content in a layer with its z-index, pinned to the anchor if there is one.
 */
import type { CSSProperties, ReactNode } from 'react';
import styles from './ModalRender.module.css';

type ModalRenderProps = { children: ReactNode; anchor?: Element; stacking?: number };

/** The layer of one modal. */
export const ModalRender = ({ children, anchor, stacking = 0 }: ModalRenderProps) => (
  <div className={styles.layer} data-layer style={{ zIndex: stacking, ...(anchor && getPlace(anchor)) }}>
    {children}
  </div>
);

function getPlace(anchor: Element): CSSProperties {
  // Measured against the viewport, as fixed positioning needs, and only during a render.
  const { top, left } = anchor.getBoundingClientRect();
  return { position: 'fixed', top, left };
}

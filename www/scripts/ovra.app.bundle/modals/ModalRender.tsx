import type { CSSProperties, FormEvent, ReactNode } from 'react';
import styles from './ModalRender.module.css';

type ModalRenderProps = { children: ReactNode; anchor?: Element; stacking?: number };

/** The layer of one modal. */
export const ModalRender = ({ children, anchor, stacking = 0 }: ModalRenderProps) => (
  <div
    className={styles.layer}
    data-layer
    style={{ zIndex: stacking, ...(anchor && getPlace(anchor)) }}
    onInput={redraw}
    onChange={redraw}
  >
    {children}
  </div>
);

function getPlace(anchor: Element): CSSProperties {
  const { top, left } = anchor.getBoundingClientRect();
  return { position: 'fixed', top, left };
}

/** Older web views of iOS don't show what is typed in a fixed layer until something scrolls there. */
function redraw({ currentTarget }: FormEvent): void {
  const content = currentTarget.querySelector('.dialog-content > *');
  if (!content) return;
  const { scrollTop } = content;
  const step = scrollTop > 0 ? -1 : 1;
  for (const top of [scrollTop + step, scrollTop - step, scrollTop]) content.scrollTop = top;
}

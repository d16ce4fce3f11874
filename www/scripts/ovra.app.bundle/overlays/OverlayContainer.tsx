import { cloneElement, type ReactElement } from 'react';
import styles from './OverlayContainer.module.css';
import type { Overlay, OverlayProps } from './OverlayProps';

type OverlayContainerProps = Omit<OverlayProps, 'children'> & {
  /** The outermost first. */
  overlays?: readonly Overlay[];
};

/** Lays overlays over a panel, or over a whole group, each inside the one before it. */
export const OverlayContainer = ({ overlays = [], ...place }: OverlayContainerProps) => (
  <div className={styles.container}>
    {overlays.reduceRight<ReactElement | undefined>(
      (inner, overlay) => cloneElement(overlay, place, inner),
      undefined,
    )}
  </div>
);

import type { ReactElement, ReactNode } from 'react';
import type { Camera } from '../types/Camera';

/**
 * What every overlay gets from its container. It draws its children in any case, also while it has nothing to show
 * itself, and lets pointers through: the container has switched them off. One that takes touches switches them on again
 * for its own controls alone.
 */
export type OverlayProps = {
  /** The panel group. */
  id: string;
  /** Those of the panel; nothing for an overlay of the whole group. */
  camera?: Camera;
  slot?: number;
  /** The overlays that lie further in. */
  children?: ReactNode;
};

/** An overlay with its own settings. The container adds the rest. */
export type Overlay = ReactElement<Partial<OverlayProps>>;

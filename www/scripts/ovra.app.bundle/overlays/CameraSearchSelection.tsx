import type { OverlayProps } from './OverlayProps';

/** Lets the user choose the panel for a search. */
export const CameraSearchSelection = ({ children }: Partial<OverlayProps>) => children;

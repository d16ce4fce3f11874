import type { OverlayProps } from './OverlayProps';

/** Covers the panel while video stands still since nobody has touched the device. */
export const InactivityTimeout = ({ children }: Partial<OverlayProps>) => children;

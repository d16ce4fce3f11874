import type { OverlayProps } from './OverlayProps';

/** Marks a panel whose video a relay slows down. */
export const VideoThrottleOverlay = ({ children }: Partial<OverlayProps>) => children;

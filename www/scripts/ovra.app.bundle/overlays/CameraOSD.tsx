import type { OverlayProps } from './OverlayProps';

/** Writes the camera's on-screen text over its picture. */
export const CameraOSD = ({ children }: Partial<OverlayProps>) => children;

import type { OverlayProps } from '../OverlayProps';

/** The pad that steers the camera in focus. */
export const CameraPTZ = ({ children }: Partial<OverlayProps>) => children;

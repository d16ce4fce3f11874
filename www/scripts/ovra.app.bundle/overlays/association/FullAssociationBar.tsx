import type { OverlayProps } from '../OverlayProps';

/** The bar of what belongs to the camera in focus. There is none yet. */
export const FullAssociationBar = ({ children }: Partial<OverlayProps>) => children;

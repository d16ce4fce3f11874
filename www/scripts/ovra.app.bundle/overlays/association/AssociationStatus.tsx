import type { OverlayProps } from '../OverlayProps';

/** What is active of all that belongs to a camera. Nothing is shown yet. */
export const AssociationStatus = ({ children }: Partial<OverlayProps>) => children;

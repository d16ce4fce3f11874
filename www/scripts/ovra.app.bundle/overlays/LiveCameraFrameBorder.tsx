import type { OverlayProps } from './OverlayProps';

type LiveCameraFrameBorderProps = Partial<OverlayProps> & {
  /** Set in the scroll view, which sees to it by itself that the status of its cameras is polled. */
  isScrollView?: boolean;
};

/** A frame in the colour of what the camera reports. */
export const LiveCameraFrameBorder = ({ children }: LiveCameraFrameBorderProps) => children;

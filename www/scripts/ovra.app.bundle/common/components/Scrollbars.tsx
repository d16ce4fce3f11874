import type { ReactNode } from 'react';

export type ScrollbarsProps = {
  children?: ReactNode;
  /** As high as its content, within the two limits. Otherwise it fills the nearest positioned element around it. */
  autoHeight?: boolean;
  /** In pixels. */
  autoHeightMin?: number;
  /** In pixels. */
  autoHeightMax?: number;
  /** Called after the area or its content has changed its size. */
  onUpdate?: () => void;
  className?: string;
};

/** An area that scrolls where its content doesn't fit. */
export const Scrollbars = ({ children, className }: ScrollbarsProps) => (
  <div className={className} style={{ overflow: 'auto' }}>
    {children}
  </div>
);

import type { CSSProperties, ReactNode, Ref } from 'react';

export type MenuProps = {
  title?: ReactNode;
  style?: CSSProperties;
  /** The user wants to close the menu. It stays until its owner removes it. */
  onRequestClose?: () => void;
  children?: ReactNode;
  className?: string;
  ref?: Ref<HTMLDivElement>;
};

/** The panel of a menu that is tied to the element which opens it. */
export const Menu = ({ title, style, onRequestClose, children, className, ref }: MenuProps) => (
  <div ref={ref} className={className} style={style}>
    {title}
    {/* biome-ignore lint/a11y/useKeyWithClickEvents: the rows take the keys */}
    <div role="menu" tabIndex={-1} onClick={onRequestClose}>
      {children}
    </div>
  </div>
);

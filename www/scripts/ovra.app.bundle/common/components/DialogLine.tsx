import type { MouseEvent, ReactNode } from 'react';

export type DialogLineProps = {
  children?: ReactNode;
  disabled?: boolean;
  onTap?: (event: MouseEvent) => void;
  className?: string;
};

/** A row of a list inside a dialog. */
export function DialogLine({ children, disabled = false, onTap, className }: DialogLineProps) {
  return (
    <button
      type="button"
      className={className}
      aria-disabled={disabled}
      onClick={disabled ? undefined : onTap}
    >
      {children}
    </button>
  );
}

import type { AriaAttributes, MouseEvent, ReactNode } from 'react';

export type DialogLineProps = AriaAttributes & {
  children?: ReactNode;
  disabled?: boolean;
  onTap?: (event: MouseEvent) => void;
  className?: string;
  /** "radio" or "checkbox" where the row is a choice; `aria-checked` then says whether it is made. */
  role?: string;
};

/** A row of a list inside a dialog. */
export function DialogLine({ children, disabled = false, onTap, className, ...others }: DialogLineProps) {
  return (
    <button
      {...others}
      type="button"
      className={className}
      aria-disabled={disabled}
      onClick={disabled ? undefined : onTap}
    >
      {children}
    </button>
  );
}

import type { ReactNode } from 'react';

export type SelectMenuItemProps<Value extends string | number> = {
  value: Value;
  onClick?: (value: Value) => void;
  children?: ReactNode;
};

/** One option of a select field. */
export const SelectMenuItem = <Value extends string | number>({
  value,
  onClick,
  children,
}: SelectMenuItemProps<Value>) => (
  <button
    type="button"
    onClick={(event) => {
      event.stopPropagation();
      onClick?.(value);
    }}
  >
    {children}
  </button>
);

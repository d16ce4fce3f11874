import type { ReactNode } from 'react';
import { Row } from '../Row';
import styles from './SelectMenuItem.module.css';

type SelectMenuItemProps<Value extends string | number> = {
  value: Value;
  /** Whether the field shows this option now. */
  isChosen?: boolean;
  onClick?: (value: Value) => void;
  children?: ReactNode;
};

/** One option of a select field. */
export const SelectMenuItem = <Value extends string | number>({
  value,
  isChosen = false,
  onClick,
  children,
}: SelectMenuItemProps<Value>) => (
  <Row
    role="option"
    aria-selected={isChosen}
    className={styles.option}
    onClick={(event) => {
      event.stopPropagation(); // the menu would ask to be closed once more
      onClick?.(value);
    }}
  >
    {children}
  </Row>
);

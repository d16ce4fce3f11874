import type { ReactNode } from 'react';
import { classNames } from '../../libs/classNames';
import { DialogLine } from '../components/DialogLine';
import { RadioButtonIcon } from '../icons/RadioButtonIcon';
import textStyles from '../texts.module.css';
import styles from './PageSectionSelectDialogItem.module.css';

export type PageSectionSelectDialogItemProps<Key extends string | number> = {
  description: ReactNode;
  /** The key of the option that the row stands for. */
  value: Key;
  isSelected?: boolean;
  disabled?: boolean;
  onTap?: (value: Key) => void;
  /** What the row is for a screen reader: one choice of several, or one that doesn't touch the others. */
  role?: 'radio' | 'checkbox';
};

/** An option in a dialog, with a mark that says whether it is chosen. */
export function PageSectionSelectDialogItem<Key extends string | number>({
  description,
  value,
  isSelected = false,
  disabled,
  onTap,
  role = 'radio',
}: PageSectionSelectDialogItemProps<Key>) {
  return (
    <DialogLine
      className={styles.choice}
      role={role}
      aria-checked={isSelected}
      disabled={disabled}
      onTap={() => onTap?.(value)}
    >
      <RadioButtonIcon selected={isSelected} className={styles.mark} />
      <span className={classNames(textStyles.oneLine, styles.description)}>{description}</span>
    </DialogLine>
  );
}

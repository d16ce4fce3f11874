import type { TextInputType } from '../inputs/TextInputType';
import { PageSectionEditableItem } from './PageSectionEditableItem';

type PageSectionTextInputItemProps = {
  /** Translated or not. */
  name: string;
  type: TextInputType;
  value?: string;
  /** Shown while the text is empty. */
  placeholder?: string;
  /** The name, where none is given. */
  dialogTitle?: string;
  /** Explains above the field what to enter. */
  dialogDescription?: string;
  disabled?: boolean;
  /** Called only with a text that differs from `value`. */
  onChange?: (text: string) => void;
  className?: string;
};

/** A row that shows a line of text, and lets it be edited. */
export function PageSectionTextInputItem({
  name,
  value = '',
  placeholder = '',
  disabled,
  className,
}: PageSectionTextInputItemProps) {
  return (
    <PageSectionEditableItem name={name} value={value} disabled={disabled} className={className}>
      {value || placeholder}
    </PageSectionEditableItem>
  );
}

import { useState } from 'react';
import type { TextInputType } from '../inputs/TextInputType';
import { PageSectionEditableItem } from './PageSectionEditableItem';
import { PageSectionTextInputDialog } from './PageSectionTextInputDialog';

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
  type,
  value = '',
  placeholder = '',
  dialogTitle,
  dialogDescription,
  disabled,
  onChange,
  className,
}: PageSectionTextInputItemProps) {
  const [isEditing, setIsEditing] = useState(false);
  return (
    <>
      <PageSectionEditableItem
        name={name}
        value={value}
        disabled={disabled}
        onTap={() => setIsEditing(true)}
        className={className}
      >
        {value || placeholder}
      </PageSectionEditableItem>
      {isEditing && (
        <PageSectionTextInputDialog
          type={type}
          name={name}
          title={dialogTitle}
          description={dialogDescription}
          value={value}
          onDismiss={(text) => {
            setIsEditing(false);
            if (text !== value) onChange?.(text);
          }}
        />
      )}
    </>
  );
}

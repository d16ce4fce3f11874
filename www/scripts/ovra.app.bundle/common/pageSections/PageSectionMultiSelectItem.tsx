import { useState } from 'react';
import type { Option } from '../../types/Option';
import { PageSectionEditableItem } from './PageSectionEditableItem';
import { PageSectionMultiSelectDialog } from './PageSectionMultiSelectDialog';

type PageSectionMultiSelectItemProps<Key extends string | number> = {
  /** Translated or not. */
  name: string;
  options: readonly Option<Key>[];
  /** The keys of the chosen options. */
  selectedOptions?: readonly Key[];
  /** What the page makes of the choice, in words. */
  displayValue?: string;
  /** Shown while `displayValue` is empty. */
  placeholder?: string;
  disabled?: boolean;
  /** Called whenever a choice is confirmed, also an unchanged or an empty one. */
  onChange?: (keys: Key[]) => void;
  className?: string;
};

/** A row that shows several choices from a list, and lets them be changed. */
export function PageSectionMultiSelectItem<Key extends string | number>({
  name,
  options,
  selectedOptions,
  displayValue = '',
  placeholder = KZ._('Tap to select items.'),
  disabled,
  onChange,
  className,
}: PageSectionMultiSelectItemProps<Key>) {
  const [isEditing, setIsEditing] = useState(false);
  return (
    <>
      <PageSectionEditableItem
        name={name}
        value={displayValue}
        disabled={disabled}
        onTap={() => setIsEditing(true)}
        className={className}
      >
        {displayValue || placeholder}
      </PageSectionEditableItem>
      {isEditing && (
        <PageSectionMultiSelectDialog
          name={name}
          options={options}
          selectedOptions={selectedOptions}
          onDismiss={(keys) => {
            setIsEditing(false);
            if (keys) onChange?.(keys);
          }}
        />
      )}
    </>
  );
}

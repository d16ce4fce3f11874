import type { Option } from '../../types/Option';
import { PageSectionEditableItem } from './PageSectionEditableItem';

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
  onChange?: (keys: Key[]) => void;
  className?: string;
};

/** A row that shows several choices from a list, and lets them be changed. */
export function PageSectionMultiSelectItem<Key extends string | number>({
  name,
  displayValue = '',
  placeholder = KZ._('Tap to select items.'),
  disabled,
  className,
}: PageSectionMultiSelectItemProps<Key>) {
  return (
    <PageSectionEditableItem name={name} value={displayValue} disabled={disabled} className={className}>
      {displayValue || placeholder}
    </PageSectionEditableItem>
  );
}

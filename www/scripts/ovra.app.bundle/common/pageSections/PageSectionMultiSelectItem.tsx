import type { Option } from '../../types/Option';
import { EditorItem } from './EditorItem';
import type { SectionRowProps } from './PageSectionItem';
import { PageSectionMultiSelectDialog } from './PageSectionMultiSelectDialog';

type PageSectionMultiSelectItemProps<Key extends string | number> = SectionRowProps & {
  options: readonly Option<Key>[];
  /** The keys of the chosen options. */
  selectedOptions?: readonly Key[];
  /** What the page makes of the choice, in words. */
  displayValue?: string;
  /** Shown while `displayValue` is empty. */
  placeholder?: string;
  /** Called whenever a choice is confirmed, also an unchanged or an empty one. */
  onChange?: (keys: Key[]) => void;
};

/** A row that shows several choices from a list, and lets them be changed. */
export function PageSectionMultiSelectItem<Key extends string | number>({
  options,
  selectedOptions,
  displayValue = '',
  placeholder = KZ._('Tap to select items.'),
  onChange,
  ...item
}: PageSectionMultiSelectItemProps<Key>) {
  return (
    <EditorItem
      {...item}
      value={displayValue}
      drawEditor={(close) => (
        <PageSectionMultiSelectDialog
          name={item.name}
          options={options}
          selectedOptions={selectedOptions}
          onDismiss={(keys) => {
            close();
            if (keys) onChange?.(keys);
          }}
        />
      )}
    >
      {displayValue || placeholder}
    </EditorItem>
  );
}

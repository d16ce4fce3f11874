import type { TextInputType } from '../inputs/TextInputType';
import { EditorItem } from './EditorItem';
import type { SectionRowProps } from './PageSectionItem';
import { PageSectionTextInputDialog } from './PageSectionTextInputDialog';

type PageSectionTextInputItemProps = SectionRowProps & {
  type: TextInputType;
  value?: string;
  /** Shown while the text is empty. */
  placeholder?: string;
  /** The name, where none is given. */
  dialogTitle?: string;
  /** Explains above the field what to enter. */
  dialogDescription?: string;
  /** Set where the text may not be blank. */
  isRequired?: boolean;
  /** Called only with a text that differs from `value`. */
  onChange?: (text: string) => void;
};

/** A row that shows a line of text, and lets it be edited. */
export function PageSectionTextInputItem({
  type,
  value = '',
  placeholder = '',
  dialogTitle,
  dialogDescription,
  isRequired,
  onChange,
  ...item
}: PageSectionTextInputItemProps) {
  return (
    <EditorItem
      {...item}
      value={value}
      drawEditor={(close) => (
        <PageSectionTextInputDialog
          type={type}
          name={item.name}
          title={dialogTitle}
          description={dialogDescription}
          value={value}
          isRequired={isRequired}
          onDismiss={(text) => {
            close();
            if (text !== value) onChange?.(text);
          }}
        />
      )}
    >
      {value || placeholder}
    </EditorItem>
  );
}

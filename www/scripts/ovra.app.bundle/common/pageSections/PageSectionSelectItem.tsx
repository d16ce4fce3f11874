import type { Option } from '../../types/Option';
import { EditorItem } from './EditorItem';
import type { SectionRowProps } from './PageSectionItem';
import { PageSectionSelectDialog } from './PageSectionSelectDialog';
import type { RenderOption } from './RenderOption';

type PageSectionSelectItemProps<Entry extends Option> = SectionRowProps & {
  options: readonly Entry[];
  /** The key of the chosen option. */
  value?: Entry['key'];
  /** Shown while nothing is chosen. */
  placeholder?: string;
  renderOption?: RenderOption<Entry>;
  /** Called whenever the dialog closes, also with an unchanged key. */
  onChange?: (key: Entry['key']) => void;
  /** Called only when an option is tapped, be it the one that is shown. */
  onChoose?: (key: Entry['key']) => void;
};

/** A row that shows one choice from a list, and lets another one be made. */
export function PageSectionSelectItem<Entry extends Option>({
  options,
  value,
  placeholder = '',
  renderOption,
  onChange,
  onChoose,
  ...item
}: PageSectionSelectItemProps<Entry>) {
  const chosen = options.find(({ key }) => key === value);
  const text = value === undefined ? placeholder : (chosen?.display ?? KZ._('Unknown'));
  return (
    <EditorItem
      {...item}
      value={text}
      drawEditor={(close) => (
        <PageSectionSelectDialog
          name={item.name}
          options={options}
          value={value}
          renderOption={renderOption}
          onChoose={onChoose}
          onDismiss={(key) => {
            close();
            if (key !== undefined) onChange?.(key);
          }}
        />
      )}
    >
      {text}
    </EditorItem>
  );
}

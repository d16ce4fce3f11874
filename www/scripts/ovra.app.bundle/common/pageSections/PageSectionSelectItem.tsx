import type { ReactNode } from 'react';
import type { Option } from '../../types/Option';
import { PageSectionEditableItem } from './PageSectionEditableItem';

/** Makes the row of one option in the dialog. The row calls `choose` with the option's key. */
export type RenderOption<Entry extends Option> = (
  option: Entry,
  isSelected: boolean,
  choose: (key: Entry['key']) => void,
) => ReactNode;

type PageSectionSelectItemProps<Entry extends Option> = {
  /** Translated or not. */
  name: string;
  options: readonly Entry[];
  /** The key of the chosen option. */
  value?: Entry['key'];
  /** Shown while nothing is chosen. */
  placeholder?: string;
  disabled?: boolean;
  renderOption?: RenderOption<Entry>;
  /** Called whenever the dialog closes, also with an unchanged key. */
  onChange?: (key: Entry['key']) => void;
  className?: string;
};

/** A row that shows one choice from a list, and lets another one be made. */
export function PageSectionSelectItem<Entry extends Option>({
  name,
  options,
  value,
  placeholder = '',
  disabled,
  className,
}: PageSectionSelectItemProps<Entry>) {
  const chosen = options.find(({ key }) => key === value);
  const text = value === undefined ? placeholder : (chosen?.display ?? KZ._('Unknown'));
  return (
    <PageSectionEditableItem name={name} value={text} disabled={disabled} className={className}>
      {text}
    </PageSectionEditableItem>
  );
}

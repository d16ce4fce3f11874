import { useState } from 'react';
import type { Option } from '../../types/Option';
import { PageSectionEditableItem } from './PageSectionEditableItem';
import { PageSectionSelectDialog } from './PageSectionSelectDialog';
import type { RenderOption } from './RenderOption';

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
export function PageSectionSelectItem<Entry extends Option>(props: PageSectionSelectItemProps<Entry>) {
  const { name, options, value, placeholder = '', disabled, renderOption, onChange, className } = props;
  const [isEditing, setIsEditing] = useState(false);
  const chosen = options.find(({ key }) => key === value);
  const text = value === undefined ? placeholder : (chosen?.display ?? KZ._('Unknown'));
  return (
    <>
      <PageSectionEditableItem
        name={name}
        value={text}
        disabled={disabled}
        onTap={() => setIsEditing(true)}
        className={className}
      >
        {text}
      </PageSectionEditableItem>
      {isEditing && (
        <PageSectionSelectDialog
          name={name}
          options={options}
          value={value}
          renderOption={renderOption}
          onDismiss={(key) => {
            setIsEditing(false);
            if (key !== undefined) onChange?.(key);
          }}
        />
      )}
    </>
  );
}

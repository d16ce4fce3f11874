import type { Option } from '../../../types/Option';

export type SelectProps<Key extends string | number> = {
  selections: readonly Option<Key>[];
  /** The key of the option that is shown. */
  value: Key;
  disabled?: boolean;
  /** Handed back with every change, so that one handler can serve all fields of a form. */
  formKey?: string;
  label?: string;
  onChange?: (value: Key, formKey?: string) => void;
  className?: string;
};

/** A field that shows one option, and lists all of them below it when it is tapped. */
export function Select<Key extends string | number>(props: SelectProps<Key>) {
  const { selections, value, disabled = false, formKey, label = '', onChange, className } = props;
  return (
    <select
      className={className}
      aria-label={label}
      disabled={disabled}
      value={value}
      onChange={(event) => {
        const chosen = selections[event.target.selectedIndex];
        if (chosen) onChange?.(chosen.key, formKey);
      }}
    >
      {selections.map(({ key, display }) => (
        <option key={`${typeof key} ${key}`} value={key}>
          {display}
        </option>
      ))}
    </select>
  );
}

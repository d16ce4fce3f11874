import { useState } from 'react';
import { classNames } from '../../../libs/classNames';
import { usePageDimensions } from '../../../modals/usePageDimensions';
import { getOptionId, type Option } from '../../../types/Option';
import { Icon } from '../../icons/Icon';
import { Icons } from '../../icons/Icons';
import { Label } from '../../inputs/Label';
import outlineStyles from '../../inputs/outline.module.css';
import textStyles from '../../texts.module.css';
import { useFirstRows } from '../useFirstRows';
import styles from './Select.module.css';
import { SelectMenu } from './SelectMenu';
import { SelectMenuItem } from './SelectMenuItem';
import { Tether } from './Tether';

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
export function Select<Key extends string | number>({
  selections,
  value,
  disabled = false,
  formKey,
  label = '',
  onChange,
  className,
}: SelectProps<Key>) {
  const [isFocused, setIsFocused] = useState(false);
  const [isOpen, setIsOpen] = useState(false);
  const [field, setField] = useState<HTMLElement | null>(null);
  usePageDimensions(); // on a turned phone the field, and so its menu, is as wide as there is room now
  const chosenIndex = selections.findIndex(({ key }) => key === value);
  const chosen = selections[chosenIndex];
  const rows = useFirstRows(selections, chosenIndex, isOpen);

  return (
    <>
      <button
        ref={setField}
        type="button"
        className={classNames(outlineStyles.outline, textStyles.aligned, styles.select, className)}
        data-focused={isFocused || undefined}
        data-open={isOpen || undefined}
        data-no-hover
        data-disabled={disabled || undefined}
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        aria-disabled={disabled || undefined}
        // After a tap beside its menu the field has the focus back, but doesn't show it.
        onFocus={({ target }) => setIsFocused(!disabled && (isFocused || target.matches(':focus-visible')))}
        // The focus also leaves for the open menu, and is back afterwards.
        onBlur={() => setIsFocused(isOpen)}
        onClick={() => {
          if (disabled) return;
          setIsOpen(!isOpen);
          setIsFocused(true);
        }}
      >
        <Label name={label} focus={isFocused} hasInput={selections.length > 0} />
        <span className={classNames(textStyles.oneLine, styles.value)}>{chosen?.display}</span>
        <Icon icon={Icons.selectArrow} className={styles.arrow} />
      </button>
      {isOpen && field && (
        <Tether target={field} placement="bottom-start" isAboveDialogs>
          <SelectMenu
            label={KZ._(label)}
            width={field.offsetWidth}
            onRequestClose={() => {
              setIsOpen(false);
              setIsFocused(false);
            }}
          >
            {rows.map((option) => (
              <SelectMenuItem
                key={getOptionId(option)}
                value={option.key}
                isChosen={option === chosen}
                onClick={(key) => {
                  setIsOpen(false);
                  onChange?.(key, formKey);
                }}
              >
                {KZ._(option.display)}
              </SelectMenuItem>
            ))}
          </SelectMenu>
        </Tether>
      )}
    </>
  );
}

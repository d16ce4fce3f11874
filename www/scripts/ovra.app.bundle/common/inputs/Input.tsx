import { type HTMLInputAutoCompleteAttribute, type KeyboardEvent, useState } from 'react';
import { classNames } from '../../libs/classNames';
import styles from './Input.module.css';
import { Label } from './Label';
import type { TextInputType } from './TextInputType';

/**
 * Each is called with the text in the field and the field's `formKey`, so that one handler serves a whole form.
 * They are written as methods, which lets that handler ask for a key.
 */
export type InputCallbacks = {
  onFocus?(text: string, formKey?: string): void;
  onBlur?(text: string, formKey?: string): void;
  onChange?(text: string, formKey?: string): void;
  onInput?(text: string, formKey?: string): void;
};

export type InputProps = InputCallbacks & {
  type: TextInputType;
  value?: string;
  /** Translated or not. */
  label?: string;
  formKey?: string;
  hasError?: boolean;
  disabled?: boolean;
  /** Takes the focus when it is shown; never on iOS. */
  autoFocus?: boolean;
  autoCapitalize?: boolean;
  /** A text names what a password manager may fill in: "username", "current-password". */
  autoComplete?: boolean | HTMLInputAutoCompleteAttribute;
  autoCorrect?: boolean;
  spellCheck?: boolean;
  min?: number;
  max?: number;
  name?: string;
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void;
  /** The ids of the texts that explain the field. */
  'aria-describedby'?: string;
  className?: string;
};

/** A field of one line. Its owner holds the text and gets every change. */
export function Input({
  type,
  value = '',
  label = '',
  formKey,
  hasError = false,
  disabled = false,
  min,
  max,
  name = '',
  onFocus,
  onBlur,
  onChange,
  onInput,
  onKeyDown,
  'aria-describedby': describedBy,
  className,
}: InputProps) {
  const [hasFocus, setHasFocus] = useState(false);
  return (
    <label className={classNames(styles.input, className)} data-disabled={disabled || undefined}>
      <Label name={label} focus={hasFocus && !disabled} hasInput={value !== ''} hasError={hasError} />
      <input
        {...{ type, value, disabled, min, max, name, onKeyDown }}
        aria-invalid={hasError || undefined}
        aria-describedby={describedBy}
        onFocus={({ currentTarget }) => {
          setHasFocus(true);
          onFocus?.(currentTarget.value, formKey);
        }}
        onBlur={({ currentTarget }) => {
          setHasFocus(false);
          onBlur?.(currentTarget.value, formKey);
        }}
        onChange={({ currentTarget }) => onChange?.(currentTarget.value, formKey)}
        onInput={({ currentTarget }) => onInput?.(currentTarget.value, formKey)}
      />
    </label>
  );
}

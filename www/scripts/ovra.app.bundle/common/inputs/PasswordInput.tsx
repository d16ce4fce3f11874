import { useId, useState } from 'react';
import { HelperText } from './HelperText';
import { Input, type InputProps } from './Input';

/** As long for every password, so that it tells nothing about the stored one. */
const MASK = '******';

type PasswordInputProps = Omit<InputProps, 'type'> & {
  /** Translated or not. */
  helperText?: string;
};

/**
 * A field for a password. A stored one can't be extended, only replaced: the field is empty when it is entered, and
 * has the stored password again when it is left without a word.
 */
export function PasswordInput({
  value = '',
  formKey,
  onFocus,
  onBlur,
  onChange,
  helperText = '',
  className,
  ...input
}: PasswordInputProps) {
  const helperId = useId();
  const [text, setText] = useState(value && MASK);
  return (
    <div className={className}>
      <Input
        {...input}
        type="password"
        value={text}
        formKey={formKey}
        aria-describedby={helperId}
        onFocus={() => {
          setText('');
          onFocus?.('', formKey);
        }}
        onChange={(typed) => {
          setText(typed);
          onChange?.(typed, formKey);
        }}
        onBlur={(typed) => {
          const password = typed || value;
          setText(password);
          onBlur?.(password, formKey);
        }}
      />
      <HelperText id={helperId} description={helperText} />
    </div>
  );
}

import { useId } from 'react';
import { HelperText } from './HelperText';
import { Input, type InputProps } from './Input';

type PasswordInputProps = Omit<InputProps, 'type'> & {
  /** Translated or not. */
  helperText?: string;
};

/** A field for a password. */
export function PasswordInput({ helperText = '', className, ...input }: PasswordInputProps) {
  const helperId = useId();
  return (
    <div className={className}>
      <Input {...input} type="password" aria-describedby={helperId} />
      <HelperText id={helperId} description={helperText} />
    </div>
  );
}

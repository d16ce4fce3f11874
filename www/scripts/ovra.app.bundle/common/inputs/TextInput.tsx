import { useId } from 'react';
import { HelperText } from './HelperText';
import { Input, type InputProps } from './Input';

type TextInputProps = Omit<InputProps, 'type'> & {
  type?: InputProps['type'];
  /** Translated or not. */
  helperText?: string;
};

/** A field for text, with a line under it that helps or says what is wrong. */
export function TextInput({
  type = 'text',
  value = '',
  helperText = '',
  className,
  ...input
}: TextInputProps) {
  const helperId = useId();
  return (
    <div className={className}>
      <Input {...input} type={type} value={value} aria-describedby={helperText ? helperId : undefined} />
      {helperText && <HelperText id={helperId} description={helperText} hasError={input.hasError} />}
    </div>
  );
}

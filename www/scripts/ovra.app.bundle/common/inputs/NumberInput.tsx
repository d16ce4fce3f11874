import { useId } from 'react';
import { HelperText } from './HelperText';
import { Input, type InputProps } from './Input';

type NumberInputProps = Omit<InputProps, 'type' | 'value' | 'min' | 'max' | 'onKeyDown'> & {
  min: number;
  max: number;
  /** What is counted, translated. */
  units: string;
  /** The number, or what was typed while that is none. */
  value?: number | string;
  /** Translated or not. */
  helperText?: string;
};

/** A field for a number, with its units beside it. Whether the number is in range is for the owner to say. */
export function NumberInput({ value = '', units, helperText = '', className, ...input }: NumberInputProps) {
  const helperId = useId();
  return (
    <div className={className}>
      <Input {...input} type="number" value={String(value)} aria-describedby={helperId} />
      <span>{units}</span>
      <HelperText id={helperId} description={helperText} hasError={input.hasError} />
    </div>
  );
}

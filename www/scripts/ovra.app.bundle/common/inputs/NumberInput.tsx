import { type KeyboardEvent, useId } from 'react';
import { HelperText } from './HelperText';
import { Input, type InputProps } from './Input';
import styles from './NumberInput.module.css';

type NumberInputProps = Omit<InputProps, 'type' | 'value' | 'min' | 'max' | 'onKeyDown'> & {
  min: number;
  max: number;
  /** What is counted, translated. */
  units: string;
  /** The number, or what was typed while that is none. */
  value?: number | string;
  /** Translated or not. */
  helperText?: string;
  /** The Enter key says that the number is complete. */
  onEnter?: () => void;
};

/** A field for a number, with its units beside it. Whether the number is in range is for the owner to say. */
export function NumberInput({
  value = '',
  units,
  helperText = '',
  onEnter,
  className,
  ...input
}: NumberInputProps) {
  const id = useId();
  return (
    <div className={className}>
      <div className={styles.row}>
        <Input
          {...input}
          type="number"
          value={Number.isNaN(value) ? '' : String(value)}
          onKeyDown={(event) => {
            stopOtherKeys(event);
            if (event.key === 'Enter') onEnter?.();
          }}
          aria-describedby={`${id}units ${id}helper`}
          className={styles.number}
        />
        <span id={`${id}units`} className={styles.units}>
          {units}
        </span>
      </div>
      <HelperText id={`${id}helper`} description={helperText} hasError={input.hasError} />
    </div>
  );
}

/**
 * Lets through what writes a number, what writes nothing at all, and what the browser answers: Tab, Home, Ctrl+V.
 * Soft keyboards report every key as "Unidentified".
 */
function stopOtherKeys(event: KeyboardEvent): void {
  const { key, ctrlKey, metaKey, altKey } = event;
  const isWriting = key.length === 1 && !ctrlKey && !metaKey && !altKey;
  if (isWriting ? /[0-9.,]/.test(key) : key !== 'Enter') return;
  event.preventDefault();
  event.stopPropagation();
}

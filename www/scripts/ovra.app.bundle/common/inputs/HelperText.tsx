import { classNames } from '../../libs/classNames';
import styles from './HelperText.module.css';

type HelperTextProps = {
  /** For the field, which names it in `aria-describedby`. */
  id?: string;
  /** Translated or not. */
  description?: string;
  hasError?: boolean;
  className?: string;
};

/** A line under a field that helps to fill it in, or says what is wrong. */
export const HelperText = ({ id, description = '', hasError = false, className }: HelperTextProps) => (
  <p id={id} className={classNames(styles.helperText, className)} data-error={hasError || undefined}>
    {KZ._(description)}
  </p>
);

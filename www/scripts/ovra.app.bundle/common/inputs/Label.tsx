import { classNames } from '../../libs/classNames';
import textStyles from '../texts.module.css';
import styles from './Label.module.css';

type LabelProps = {
  /** Translated or not; without a text there is no label. */
  name: string;
  /** The field has the focus. */
  focus?: boolean;
  /** The field holds a value. */
  hasInput?: boolean;
  hasError?: boolean;
  className?: string;
};

/** The name of a field: inside it while it is empty, on its upper border once it is in use. */
export function Label({ name, focus = false, hasInput = false, hasError = false, className }: LabelProps) {
  if (!name) return null;
  return (
    <span
      className={classNames(textStyles.oneLine, styles.label, className)}
      data-active={focus || hasInput || undefined}
      data-focused={focus || undefined}
      data-error={hasError || undefined}
    >
      {KZ._(name)}
    </span>
  );
}

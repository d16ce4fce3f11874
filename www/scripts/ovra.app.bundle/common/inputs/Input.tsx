import {
  type AriaAttributes,
  type HTMLInputAutoCompleteAttribute,
  type KeyboardEvent,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { classNames } from '../../libs/classNames';
import { DeviceTypes } from '../../libs/device/DeviceTypes';
import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { useAutoFocus } from '../../modals/useAutoFocus';
import textStyles from '../texts.module.css';
import { FieldText } from './FieldText';
import styles from './Input.module.css';
import { Label } from './Label';
import outlineStyles from './outline.module.css';
import { listenToTouchElsewhere, revertKeyboardScroll } from './softKeyboard';
import type { TextInputType } from './TextInputType';

/**
 * Each is called with the text in the field and the field's `formKey`, so that one handler serves a whole form.
 * They are written as methods, which lets that handler ask for a key.
 */
type InputCallbacks = {
  onFocus?(text: string, formKey?: string): void;
  onBlur?(text: string, formKey?: string): void;
  onChange?(text: string, formKey?: string): void;
  onInput?(text: string, formKey?: string): void;
};

export type InputProps = AriaAttributes &
  InputCallbacks & {
    type: TextInputType;
    /** Without one the field keeps its text to itself. */
    value?: string;
    /** Translated or not. */
    label?: string;
    formKey?: string;
    hasError?: boolean;
    disabled?: boolean;
    /** Takes the focus when it is shown and no layer covers it; never on iOS, where no keyboard would come. */
    autoFocus?: boolean;
    autoCapitalize?: boolean;
    /** A text names what a password manager may fill in: "username", "current-password". */
    autoComplete?: boolean | HTMLInputAutoCompleteAttribute;
    autoCorrect?: boolean;
    spellCheck?: boolean;
    /** What the Enter key of a soft keyboard is called. */
    enterKeyHint?: 'go' | 'next' | 'done';
    min?: number;
    max?: number;
    name?: string;
    onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void;
    className?: string;
  };

const onOrOff = (isOn: boolean) => (isOn ? 'on' : 'off');

/** A field of one line. Its owner holds the text, gets every change and says what is wrong with it. */
export function Input({
  type,
  value,
  label = '',
  formKey,
  hasError = false,
  disabled = false,
  autoFocus = false,
  autoCapitalize = false,
  autoComplete = false,
  autoCorrect = false,
  spellCheck = false,
  name = '',
  onFocus,
  onBlur,
  onChange,
  onInput,
  className,
  ...others
}: InputProps) {
  const fieldRef = useRef<HTMLInputElement>(null);
  const [text] = useState(() => new FieldText());
  const [hasFocus, setHasFocus] = useState(false);

  useLayoutEffect(() => {
    if (fieldRef.current) text.supply(fieldRef.current, value);
  }, [text, value]);

  useAutoFocus(fieldRef, autoFocus && DeviceUtils.getDeviceType() !== DeviceTypes.iOS);
  useLayoutEffect(() => revertKeyboardScroll, []);

  useEffect(
    () => (hasFocus ? listenToTouchElsewhere(() => fieldRef.current?.blur()) : undefined),
    [hasFocus],
  );

  return (
    <label className={classNames(styles.input, className)} data-disabled={disabled || undefined}>
      <input
        {...others}
        ref={fieldRef}
        className={classNames(outlineStyles.outline, textStyles.aligned, styles.field)}
        type={type}
        name={name || undefined}
        disabled={disabled}
        dir="auto"
        placeholder=" " // tells the label whether there is any text, however it came
        autoCapitalize={onOrOff(autoCapitalize)}
        autoComplete={typeof autoComplete === 'string' ? autoComplete : onOrOff(autoComplete)}
        autoCorrect={onOrOff(autoCorrect)}
        spellCheck={spellCheck}
        aria-invalid={hasError || undefined}
        onFocus={({ currentTarget }) => {
          setHasFocus(true);
          onFocus?.(currentTarget.value, formKey);
        }}
        onBlur={({ currentTarget }) => {
          setHasFocus(false);
          if (disabled) return; // being switched off has taken the focus
          revertKeyboardScroll();
          onBlur?.(currentTarget.value, formKey);
          text.leave(currentTarget);
        }}
        onChange={({ currentTarget }) => {
          text.tell(currentTarget);
          onChange?.(currentTarget.value, formKey);
        }}
        onInput={({ currentTarget }) => onInput?.(currentTarget.value, formKey)}
        onCompositionStart={() => text.startComposing()}
        onCompositionEnd={({ currentTarget }) => text.endComposing(currentTarget)}
      />
      <Label name={label} focus={hasFocus} hasInput={Boolean(value)} hasError={hasError} />
    </label>
  );
}

import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { classNames } from '../../libs/classNames';
import { IconButton } from '../buttons/IconButton';
import { Icon } from '../icons/Icon';
import { Icons } from '../icons/Icons';
import { Input, type InputProps } from './Input';
import styles from './RevealableInput.module.css';

/** A field for a password that is being typed, and can be looked at. A stored one belongs into `PasswordInput`. */
export function RevealableInput({ value = '', className, ...input }: Omit<InputProps, 'type'>) {
  const [showPassword, setShowPassword] = useState(false);
  const isShown = showPassword && !input.disabled;
  const row = useRef<HTMLDivElement>(null);

  function toggle(): void {
    const field = row.current?.querySelector('input');
    const { selectionStart = null, selectionEnd = null } = field ?? {};
    flushSync(() => setShowPassword(!isShown));
    if (!field || field !== document.activeElement) return;
    // Some browsers put the caret at the start of a field whose type has changed, as soon as they lay it out.
    field.getBoundingClientRect();
    field.setSelectionRange(selectionStart, selectionEnd);
  }

  return (
    <div ref={row} className={classNames(styles.revealable, className)}>
      <Input {...input} value={value} type={isShown ? 'text' : 'password'} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the focus in the field */}
      <span className={styles.eye} data-keeps-keyboard onMouseDown={(event) => event.preventDefault()}>
        <IconButton
          display={!input.disabled}
          label={isShown ? KZ._('Hide password') : KZ._('Show password')}
          onTap={toggle}
        >
          <Icon icon={isShown ? Icons.passwordShown : Icons.passwordHidden} />
        </IconButton>
      </span>
    </div>
  );
}

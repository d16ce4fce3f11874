import { useState } from 'react';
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
  return (
    <div className={classNames(styles.revealable, className)}>
      <Input {...input} value={value} type={isShown ? 'text' : 'password'} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the focus in the field */}
      <span className={styles.eye} data-keeps-keyboard onMouseDown={(event) => event.preventDefault()}>
        <IconButton
          display={!input.disabled}
          label={isShown ? KZ._('Hide password') : KZ._('Show password')}
          onTap={() => setShowPassword(!isShown)}
        >
          <Icon icon={isShown ? Icons.conceal : Icons.reveal} />
        </IconButton>
      </span>
    </div>
  );
}

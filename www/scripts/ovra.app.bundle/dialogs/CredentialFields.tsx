import { isComposing } from '@brinmoor/presses';
import type { KeyboardEvent, RefObject } from 'react';
import { Input } from '../common/inputs/Input';
import { RevealableInput } from '../common/inputs/RevealableInput';
import styles from './DeviceLogin.module.css';

/** `secret` is the password, or the access code where there is no user name. */
export type Typed = { username: string; secret: string };

type CredentialFieldsProps = {
  ref: RefObject<HTMLDivElement | null>;
  hasUsername: boolean;
  typed: Typed;
  /** Whether the first field was left empty, without which there is no log-in. */
  hasError: boolean;
  onChange: (change: Partial<Typed>) => void;
  onEnter: () => void;
};

/** Asks for a user name and a password, or for an access code. */
export function CredentialFields({
  ref,
  hasUsername,
  typed: { username, secret },
  hasError,
  onChange,
  onEnter,
}: CredentialFieldsProps) {
  const onKeyDown = (event: KeyboardEvent) => {
    // While a letter is being composed, Enter only chooses it.
    if (event.key !== 'Enter' || event.repeat || isComposing(event.nativeEvent)) return;
    event.preventDefault(); // or it would press what has the focus after the dialog
    if (username && !secret) ref.current?.querySelector<HTMLElement>('[name=secret]')?.focus();
    else onEnter();
  };

  return (
    <div ref={ref} className={styles.fields}>
      {hasUsername && (
        <Input
          type="text"
          name="username"
          label={KZ._('Username')}
          value={username}
          hasError={hasError}
          autoFocus
          enterKeyHint="next"
          onChange={(text) => onChange({ username: text })}
          onKeyDown={onKeyDown}
        />
      )}
      <RevealableInput
        name="secret"
        label={hasUsername ? KZ._('Password') : KZ._('Access Code')}
        value={secret}
        hasError={hasError && !hasUsername}
        autoFocus={!hasUsername}
        enterKeyHint="go"
        onChange={(text) => onChange({ secret: text })}
        onKeyDown={onKeyDown}
      />
    </div>
  );
}

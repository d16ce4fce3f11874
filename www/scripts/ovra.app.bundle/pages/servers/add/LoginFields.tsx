/*
 * Draws the log-in part of the form from the data that the parent holds, and reports each change
 * back under the key of its field. The choice of passthrough is offered only where the data allows
 * it, and locks name and password while it is ticked. When a log-in fails, both fields are marked
 * and the password is made ready for another try.
 */
import { type KeyboardEvent, useEffect, useId, useRef } from 'react';
import * as KZWEB2 from '../../../../api-v2';
import { FormDescription } from '../../../common/FormDescription';
import { Checkbox } from '../../../common/inputs/Checkbox';
import { Input } from '../../../common/inputs/Input';
import { RevealableInput } from '../../../common/inputs/RevealableInput';
import { Header } from '../../../common/pageSections/Header';
import { classNames } from '../../../libs/classNames';
import { focusInTurn } from '../../../modals/focus';
import { type AddServerChange, type AddServerData, hasServers } from './AddServerData';
import styles from './LoginFields.module.css';

type LoginFieldsProps = {
  data: AddServerData;
  /** Whether the log-in that was last tried has failed. */
  hasFailed?: boolean;
  onChange: AddServerChange;
  onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => void;
};

/** How to log in to what was found: without a name, where a recorder allows that, or with name and password. */
export function LoginFields({ data, hasFailed = false, onChange, onKeyDown }: LoginFieldsProps) {
  const hintId = useId();
  const block = useRef<HTMLDivElement>(null);
  // Without a recorder found there is nothing to log in to, and with passthrough nothing to enter.
  // The typed values stay visible in the locked fields.
  const disabled = data.passthrough || !hasServers(data);
  // `name` serves the browser and the query below, `formKey` tells the parent which field has
  // changed. Both come from one argument, so they can't drift apart.
  const field = (name: 'username' | 'password') => ({
    name,
    formKey: name,
    value: data[name],
    disabled,
    hasError: hasFailed,
    onChange,
    onKeyDown,
  });

  useEffect(() => {
    // The password field is found by its name inside this block, so renaming the field would
    // silently end the selection and focus below.
    const password = block.current?.querySelector<HTMLInputElement>('[name=password]');
    if (!hasFailed || !password) return;
    // For a password of eight characters the range is 0 to 8, the whole of it; an empty one gives
    // an empty range.
    password.setSelectionRange(0, password.value.length); // it can be looked at and mended, or typed over at once
    // What `focusInTurn` returns becomes the effect's clean-up. The effect depends on `hasFailed`
    // alone, so a second failure takes the focus again only if the flag was false in between.
    return focusInTurn(password);
  }, [hasFailed]);

  return (
    <div ref={block} className={styles.login}>
      <Header>{data.authType === KZWEB2.serviceAuthTypes.qdm ? KZ._('Tessaly Login') : KZ._('Login')}</Header>
      {data.passthroughDisplay && (
        <>
          <Checkbox
            className={styles.passthrough}
            label={KZ._('Use Passthrough')}
            formKey="passthrough"
            checked={data.passthrough}
            aria-describedby={hintId}
            onTap={onChange}
          />
          <div id={hintId} className={styles.hint}>
            <FormDescription>{KZ._('Connects without a username and password.')}</FormDescription>
          </div>
        </>
      )}
      <Input
        {...field('username')}
        className={classNames(disabled && styles.unusable)}
        type="text"
        label={KZ._('Username')}
        autoComplete="section-login username"
        enterKeyHint="next"
        autoFocus={!disabled}
      />
      <RevealableInput
        {...field('password')}
        className={classNames(styles.password, disabled && styles.unusable)}
        label={KZ._('Password')}
        autoComplete="section-login current-password"
        enterKeyHint="go"
      />
    </div>
  );
}

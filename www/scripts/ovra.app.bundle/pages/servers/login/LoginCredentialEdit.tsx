/*
 * Shows the fields for a recorder's log-in and lets the keyboard lead through them. The initial
 * values are worked out once and put into a form record, from which the form draws its fields and
 * to which their changes go. Passthrough, offered only where the recorder requires no log-in,
 * disables both text fields. Enter moves from the username to the password and from there saves
 * and leaves.
 */
import { isComposing } from '@brinmoor/presses';
import { type KeyboardEvent, useId, useState } from 'react';
import type * as KZWEB2 from '../../../../api-v2';
import { Form } from '../../../common/Form';
import { Icon } from '../../../common/icons/Icon';
import { Icons } from '../../../common/icons/Icons';
import { Checkbox } from '../../../common/inputs/Checkbox';
import { HelperText } from '../../../common/inputs/HelperText';
import { Input } from '../../../common/inputs/Input';
import { RevealableInput } from '../../../common/inputs/RevealableInput';
import { useFormRecord } from '../../../common/useFormRecord';
import { FormTypes } from '../../../types/FormTypes';
import { ServerLoginInfo, ServerLoginTypes } from '../../../types/ServerLoginTypes';
import styles from './LoginCredentialEdit.module.css';
import { getInitialLogin, getLoginHint, type LoginEditData } from './LoginEditData';
import { saveAndLeaveEditor } from './leaveEditor';

/** The form of the log-in editor. */
export function LoginCredentialEdit({ server }: { server: KZWEB2.Server }) {
  // The two ids tie the help texts to the checkbox and the password field, so that screen readers
  // read them out together.
  const descriptionId = useId();
  const helperId = useId();
  // Computed at the first drawing only. Later drawings keep the same object, even if the
  // recorder's data change meanwhile, so what the form started from stays fixed while the user
  // types.
  const [initial] = useState(() => getInitialLogin(server));
  useFormRecord(FormTypes.serverLoginEdit, initial);

  // Serves both text fields. Repeats of a held key are ignored: the first Enter moves the focus to
  // the password, and the next repeat would arrive there and save before anything was typed.
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    // While a letter is being composed, Enter only chooses it.
    if (event.key !== 'Enter' || event.repeat || isComposing(event.nativeEvent)) return;
    // Found by its name attribute, so the field below has to keep the name "password". Outside a
    // form the result is undefined, and Enter does nothing.
    const password = event.currentTarget.form?.elements.namedItem('password');
    // Only the recorder is passed on, not the values, which have gone through the change handler
    // of the form as they were typed.
    if (password === event.currentTarget) saveAndLeaveEditor(server);
    else if (password instanceof HTMLInputElement) password.focus();
  };

  // The focus follows the initial values, not the current ones, so typing doesn't alter the
  // choice: an empty username gets it, with a username such as "admin" the password does, and with
  // passthrough neither. The defaults in the render function keep the inputs controlled when the
  // record lacks a value.
  return (
    <div className={styles.column}>
      <Form<LoginEditData> id={FormTypes.serverLoginEdit} header={KZ._('Login')}>
        {({ passthrough = false, username = '', password = '' }, _errors, change) => (
          <>
            {!server.loginRequired && (
              <>
                <Checkbox
                  className={styles.passthrough}
                  label={KZ._('Use Passthrough')}
                  formKey="passthrough"
                  checked={passthrough}
                  aria-describedby={descriptionId}
                  onTap={change}
                />
                <HelperText
                  id={descriptionId}
                  className={styles.description}
                  description={ServerLoginInfo[ServerLoginTypes.none].description}
                />
              </>
            )}
            <div className={styles.row}>
              <Icon icon={Icons.user} className={styles.mark} />
              <Input
                className={styles.field}
                type="text"
                name="username"
                formKey="username"
                label={KZ._('Username')}
                value={username}
                disabled={passthrough}
                autoFocus={!initial.passthrough && initial.username === ''}
                enterKeyHint="next"
                onChange={change}
                onKeyDown={onKeyDown}
              />
            </div>
            <div className={styles.row}>
              <Icon icon={Icons.lock} className={styles.mark} />
              <RevealableInput
                className={styles.field}
                name="password"
                formKey="password"
                label={KZ._('Password')}
                value={password}
                disabled={passthrough}
                autoFocus={!initial.passthrough && initial.username !== ''}
                enterKeyHint="done"
                aria-describedby={helperId}
                onChange={change}
                onKeyDown={onKeyDown}
              />
            </div>
            <HelperText id={helperId} className={styles.hint} description={getLoginHint(server)} />
          </>
        )}
      </Form>
    </div>
  );
}

import { type RefObject, useState } from 'react';
import { FilledButton } from '../../../common/buttons/FilledButton';
import { BusySpinner } from '../../../common/icons/BusySpinner';
import { useAutoFocus } from '../../../modals/useAutoFocus';
import type { AddServerChange, AddServerData } from './AddServerData';
import { checkLogin } from './checkLogin';
import { addAndLeaveForm } from './leaveForm';
import styles from './ServerAddForm.module.css';
import { useAddressAttempt } from './useAddressAttempt';

type ServerValidateAddButtonProps = {
  serviceOptions: AddServerData;
  disabled: boolean;
  /** While it is set, the form keeps the message of a failed log-in. */
  handleloginClicked: (isClicked: boolean) => void;
  onChange: AddServerChange;
  /** Lets the form tap the button. */
  ref: RefObject<HTMLButtonElement | null>;
};

/** Checks the log-in and adds the web service, with what the form held at the tap. */
export function ServerValidateAddButton({
  serviceOptions,
  disabled,
  handleloginClicked,
  onChange,
  ref,
}: ServerValidateAddButtonProps) {
  const [isLogin, setIsLogin] = useState(false);
  const check = useAddressAttempt(serviceOptions.url);

  const [isReadyAtOnce] = useState(!disabled); // with passthrough there is nothing left to fill in
  useAutoFocus(ref, isReadyAtOnce);

  async function logIn() {
    const signal = check.begin();
    setIsLogin(true);
    handleloginClicked(true);
    onChange('', 'serverResponse'); // so that a second failure is news again
    const failure = await checkLogin(serviceOptions);
    if (!failure) return addAndLeaveForm(serviceOptions, signal);
    if (signal.aborted) return;
    onChange(failure, 'serverResponse');
    handleloginClicked(false);
    setIsLogin(false);
  }

  return (
    <FilledButton ref={ref} disabled={disabled || isLogin} aria-live="polite" onTap={logIn}>
      {isLogin && <BusySpinner className={styles.ring} />}
      {isLogin ? KZ._('PLEASE WAIT') : KZ._('LOGIN')}
    </FilledButton>
  );
}

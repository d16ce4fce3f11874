/*
 * A form that keeps what is typed in its own state and hands it over through onLogIn only when
 * both fields are filled. The button and the Enter key lead to the same check. Whether the log-in
 * succeeds is not known here.
 */
import { type FormEvent, useState } from 'react';
import { TextButton } from '../../common/buttons/TextButton';
import { PasswordInput } from '../../common/inputs/PasswordInput';
import { TextInput } from '../../common/inputs/TextInput';
import styles from './LoginForm.module.css';

export type LoginFormProps = {
  /** Those of the last try. */
  username?: string;
  password?: string;
  onLogIn: (username: string, password: string) => void;
};

/** Asks for the user name and password of a recorder, or of a web service. */
export function LoginForm({ onLogIn, ...last }: LoginFormProps) {
  // The last try only gives the starting values: once the form is mounted, new props don't replace
  // what the user has typed.
  const [username, setUsername] = useState(last.username ?? '');
  const [password, setPassword] = useState(last.password ?? '');
  const isComplete = username !== '' && password !== '';
  const logIn = () => {
    // Needed besides the disabled button, as the Enter key comes in through the hidden submit
    // input.
    if (isComplete) onLogIn(username, password);
  };
  const onSubmit = (event: FormEvent) => {
    // Otherwise the browser would send the form itself and leave the page.
    event.preventDefault();
    logIn();
  };

  return (
    <form className={styles.form} onSubmit={onSubmit}>
      <TextInput
        className={styles.field}
        label={KZ._('User name')}
        autoComplete="username"
        value={username}
        onChange={setUsername}
      />
      <PasswordInput
        className={styles.field}
        label={KZ._('Password')}
        autoComplete="current-password"
        value={password}
        onChange={setPassword}
      />
      <TextButton className={styles.button} disabled={!isComplete} onTap={logIn}>
        {KZ._('Log in')}
      </TextButton>
      <input type="submit" hidden /> {/* without one, the Enter key sends no form */}
    </form>
  );
}

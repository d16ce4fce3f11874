import type { FormEvent } from 'react';
import styles from './LoginForm.module.css';

type LoginFormProps = {
  /** The name of the last try. */
  username?: string;
  onLogIn: (username: string, password: string) => void;
};

/** Asks for the user name and password of a recorder, or of a web service. */
export function LoginForm({ username, onLogIn }: LoginFormProps) {
  const onSubmit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    const form = new FormData(event.currentTarget);
    onLogIn(String(form.get('username')), String(form.get('password')));
  };
  return (
    <form className={styles.form} onSubmit={onSubmit}>
      <label>
        {KZ._('User name')}
        <input
          name="username"
          defaultValue={username}
          autoComplete="username"
          autoCapitalize="off"
          required
        />
      </label>
      <label>
        {KZ._('Password')}
        <input name="password" type="password" autoComplete="current-password" required />
      </label>
      <button type="submit">{KZ._('Log in')}</button>
    </form>
  );
}

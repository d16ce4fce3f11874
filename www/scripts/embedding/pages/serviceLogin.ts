/** The log-in of the web service's administrators, which opens its configuration page. */
import { needCredentials } from './needCredentials';

type Status = { success: boolean };

/** The part of the client library that this page uses. */
declare const KZWEB2: {
  Service: new (
    hostUrl: string,
    path: string,
  ) => {
    config: {
      authToken: string;
      getAuthorization(callback: (status: Status) => void, username: string, password: string): void;
    };
  };
};

const readField = (id: string) => document.querySelector<HTMLInputElement>(`#${id}`)?.value ?? '';

function logIn(): void {
  const error = document.querySelector('.error');
  const directory = location.pathname.replace(/[^/]*$/, ''); // under which this page was found
  const { config } = new KZWEB2.Service('', directory);
  const follow = ({ success }: Status) => {
    error?.classList.toggle('hide', success);
    if (success) location.href = `service.web?response=html&auth=${encodeURIComponent(config.authToken)}`;
  };
  config.getAuthorization(follow, readField('username').trim(), readField('password'));
}

needCredentials();
document.querySelector('#login')?.addEventListener('click', (event) => {
  event.preventDefault();
  logIn();
});

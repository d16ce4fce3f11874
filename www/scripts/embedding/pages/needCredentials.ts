import { watchFields } from '@brinmoor/credentials/watchFields';

/** Keeps the button "login" disabled while the user name or the password is empty. */
export function needCredentials(): void {
  const fields = document.querySelectorAll<HTMLInputElement>('#username, #password');
  const button = document.querySelector<HTMLButtonElement>('#login');
  watchFields([...fields], (areFilled) => {
    if (button) button.disabled = !areFilled;
  });
}

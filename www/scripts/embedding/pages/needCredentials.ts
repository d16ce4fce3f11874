/** Milliseconds after which browsers have filled in what they have kept, of which they don't always tell. */
const FILLED_IN = 100;

/** Keeps the button "login" disabled while the user name or the password is empty. */
export function needCredentials(): void {
  const fields = document.querySelectorAll<HTMLInputElement>('#username, #password');
  const button = document.querySelector<HTMLButtonElement>('#login');
  const update = () => {
    if (button) button.disabled = [...fields].some(({ value }) => value === '');
  };
  for (const field of fields) {
    // The last one also hears of what is pasted or filled in.
    for (const event of ['keyup', 'change', 'input']) field.addEventListener(event, update);
  }
  update();
  setTimeout(update, FILLED_IN);
}

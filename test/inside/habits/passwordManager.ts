import { type End, replace } from './replace';

/** What the password manager has, by the field's own description. */
const KEPT = { username: 'operator', 'current-password': 'pä ss&1' };

const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;

/** The password manager of Chrome and Edge fills in log-ins by itself, and keeps that from scripts until the first press. */
export function fillInLogins(): End {
  const listening = new AbortController();
  const { matches } = HTMLInputElement.prototype;
  const isMeant = ({ autocomplete }: HTMLInputElement) => autocomplete in KEPT;
  const tell = () => {
    listening.abort();
    for (const field of document.querySelectorAll('input')) {
      if (!isMeant(field) || field.value) continue;
      setValue?.call(field, KEPT[field.autocomplete as keyof typeof KEPT]);
      field.dispatchEvent(new InputEvent('input', { bubbles: true }));
    }
  };
  for (const type of ['pointerdown', 'keydown'])
    window.addEventListener(type, tell, { capture: true, signal: listening.signal });
  const end = replace(HTMLInputElement.prototype, 'matches', {
    value(this: HTMLInputElement, selector: string) {
      return selector === ':-webkit-autofill' ? isMeant(this) : matches.call(this, selector);
    },
  });
  return () => {
    listening.abort();
    end();
  };
}

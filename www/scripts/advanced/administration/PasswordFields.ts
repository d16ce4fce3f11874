import { partOf } from '../core/elements';
import { _ } from '../core/texts';
import type { ConfigPage } from './ConfigPage';

/** Stands for a password that is known, and says nothing of its length. */
export const DOTS = '•'.repeat(8);

/** What a form says once a typed password was emptied. Otherwise the user could believe that it is stored. */
export const passwordLostText = (): string =>
  _('The password that you have typed was removed. Please type it again.');

/**
 * Two fields for one new password. While the second one differs, it says so. When the user leaves their page they are emptied,
 * and the form tells of that.
 */
export class PasswordFields {
  readonly #fields: readonly [HTMLInputElement, HTMLInputElement];
  readonly #notice: HTMLElement;
  readonly #onInput: () => void;
  #hasStored = false;
  /** Whether what was typed last has been emptied. */
  #isEmptied = false;

  constructor(page: ConfigPage, form: HTMLElement, onInput: () => void) {
    this.#onInput = onInput;
    const field = (selector: string) => {
      const input = partOf(form, selector, HTMLInputElement);
      input.addEventListener('input', () => {
        this.#check();
        onInput();
      });
      return input;
    };
    this.#fields = [field('.password'), field('.passwordConfirm')];
    this.#notice = partOf(form, '.passwordNotice');
    page.onLeft(() => this.drop());
    page.whileShown(() => this.#tell()); // screen readers pass over what is written into a hidden page
  }

  get value(): string {
    return this.#fields[0].value;
  }

  get isTyped(): boolean {
    return this.#fields.some(({ value, defaultValue }) => value !== defaultValue);
  }

  /** Whether both say the same, and nobody could take an empty password for what was typed. */
  get isConfirmed(): boolean {
    return this.#isRepeated && (this.#hasStored || !this.#isLost);
  }

  /** @param hasStored whether there is a password already, which stays unless another is typed */
  fill(password: string, hasStored: boolean): void {
    for (const field of this.#fields) {
      field.defaultValue = password; // what it holds without the user
      field.value = password;
    }
    this.#isEmptied = false;
    this.setStored(hasStored);
  }

  /** Empties what the user has typed. */
  drop(): void {
    if (!this.isTyped) return;
    for (const field of this.#fields) field.value = '';
    this.#isEmptied = true;
    this.#check();
    this.#onInput();
  }

  /** What is typed stays. */
  setStored(hasStored: boolean): void {
    this.#hasStored = hasStored;
    this.#check();
  }

  setDisabled(isDisabled: boolean): void {
    for (const field of this.#fields) field.disabled = isDisabled;
  }

  /** Whether what the user has typed was emptied, and nothing has taken its place. */
  get #isLost(): boolean {
    return this.#isEmptied && this.#fields.every(({ value }) => value === '');
  }

  get #isRepeated(): boolean {
    const [password, confirmation] = this.#fields;
    return password.value === confirmation.value;
  }

  #check(): void {
    if (this.#hasStored && !this.#isLost) this.#isEmptied = false; // without another one, the stored one stays
    for (const field of this.#fields) field.placeholder = this.#hasStored && !this.#isLost ? DOTS : '';
    const complaint = this.#isRepeated ? '' : _('The passwords differ.');
    this.#fields[1].setCustomValidity(complaint);
    this.#fields[1].title = complaint; // browsers say it only in forms that they check themselves
    this.#tell();
  }

  #tell(): void {
    this.#notice.textContent = this.#isLost ? passwordLostText() : '';
  }
}

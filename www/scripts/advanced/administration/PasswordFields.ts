import { _ } from '../core/texts';
import { partOf } from './partOf';

/** Stands for a password that is known, and says nothing of its length. */
export const DOTS = '•'.repeat(8);

/** Two fields for one new password. While the second one differs, it says so. */
export class PasswordFields {
  readonly #fields: readonly [HTMLInputElement, HTMLInputElement];
  #hasStored = false;

  constructor(form: HTMLElement, onInput: () => void) {
    const field = (selector: string) => {
      const input = partOf(form, selector, HTMLInputElement);
      input.addEventListener('input', () => {
        this.#check();
        onInput();
      });
      return input;
    };
    this.#fields = [field('.password'), field('.passwordConfirm')];
  }

  get value(): string {
    return this.#fields[0].value;
  }

  get isTyped(): boolean {
    return this.#fields.some(({ value, defaultValue }) => value !== defaultValue);
  }

  /** Whether both say the same, and neither lacks what was typed there before the page was hidden. */
  get isConfirmed(): boolean {
    return this.#isRepeated && this.#fields.every(({ validity }) => !validity.valueMissing);
  }

  /** @param hasStored whether there is a password already, which stays unless another is typed */
  fill(password: string, hasStored: boolean): void {
    for (const field of this.#fields) {
      field.defaultValue = password; // what it holds without the user
      field.value = password;
      field.required = false;
    }
    this.setStored(hasStored);
  }

  /** What is typed stays. */
  setStored(hasStored: boolean): void {
    this.#hasStored = hasStored;
    for (const field of this.#fields) field.placeholder = hasStored ? DOTS : '';
    this.#check();
  }

  setDisabled(isDisabled: boolean): void {
    for (const field of this.#fields) field.disabled = isDisabled;
  }

  get #isRepeated(): boolean {
    const [password, confirmation] = this.#fields;
    return password.value === confirmation.value;
  }

  #check(): void {
    if (this.#hasStored) for (const field of this.#fields) field.required = false;
    this.#fields[1].setCustomValidity(this.#isRepeated ? '' : _('The passwords differ.'));
  }
}

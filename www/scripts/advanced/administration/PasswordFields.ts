import { _ } from '../core/texts';
import { partOf } from './partOf';

/** Stands for a password that is known, and says nothing of its length. */
export const DOTS = '•'.repeat(8);

/** Two fields for one new password. While the second one differs, it says so. */
export class PasswordFields {
  readonly #fields: readonly [HTMLInputElement, HTMLInputElement];
  #hasStored = false;
  #isLost = false;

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

  /** Whether what the user has typed was emptied. They may believe that the recorder has it. */
  get isLost(): boolean {
    return this.#isLost;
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
    this.#isLost = false;
    this.setStored(hasStored);
  }

  /** What is typed stays. */
  setStored(hasStored: boolean): void {
    this.#hasStored = hasStored;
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
    const isEmpty = this.#fields.every(({ value }) => value === '');
    this.#isLost = isEmpty && (this.#isLost || this.#fields.some(({ required }) => required));
    for (const field of this.#fields) {
      if (this.#hasStored) field.required = false;
      field.placeholder = this.#hasStored && !this.#isLost ? DOTS : '';
    }
    this.#fields[1].setCustomValidity(this.#isRepeated ? '' : _('The passwords differ.'));
  }
}

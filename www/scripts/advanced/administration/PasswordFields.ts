import { _ } from '../core/texts';
import { partOf } from './partOf';

/** Stands for a password that is known, and says nothing of its length. */
export const DOTS = '•'.repeat(8);

/** Two fields for one new password. While the second one differs, it says so. */
export class PasswordFields {
  readonly #fields: readonly [HTMLInputElement, HTMLInputElement];
  /** What they hold without the user. */
  #filled = '';

  constructor(form: HTMLElement, onInput: () => void) {
    const field = (selector: string) => {
      const input = partOf(form, selector, HTMLInputElement);
      input.addEventListener('input', () => {
        this.#compare();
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
    return this.#fields.some(({ value }) => value !== this.#filled);
  }

  get isConfirmed(): boolean {
    const [password, confirmation] = this.#fields;
    return password.value === confirmation.value;
  }

  /** @param hasStored whether there is a password already, which stays unless another is typed */
  fill(password: string, hasStored: boolean): void {
    this.#filled = password;
    for (const field of this.#fields) {
      field.value = password;
      field.placeholder = hasStored ? DOTS : '';
    }
    this.#compare();
  }

  setDisabled(isDisabled: boolean): void {
    for (const field of this.#fields) field.disabled = isDisabled;
  }

  #compare(): void {
    this.#fields[1].setCustomValidity(this.isConfirmed ? '' : _('The passwords differ.'));
  }
}

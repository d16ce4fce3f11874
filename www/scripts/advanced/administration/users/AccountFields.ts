import { partOf } from '../partOf';

/** Hints at a password that only the recorder knows. */
const DOTS = '•'.repeat(8);

type AccountFieldsConfig = { form: HTMLElement; onInput: () => void };

/** The name and the password of an account, as they are typed. Without a new password, the old one stays. */
export class AccountFields {
  readonly #username: HTMLInputElement;
  readonly #passwords: readonly [HTMLInputElement, HTMLInputElement];

  constructor({ form, onInput }: AccountFieldsConfig) {
    const field = (selector: string) => {
      const input = partOf(form, selector, HTMLInputElement);
      input.addEventListener('input', onInput);
      return input;
    };
    this.#username = field('.username');
    this.#passwords = [field('.password'), field('.passwordConfirm')];
  }

  get username(): string {
    return this.#username.value;
  }

  get password(): string {
    return this.#passwords[0].value;
  }

  get isPasswordTyped(): boolean {
    return this.#passwords.some(({ value }) => value !== '');
  }

  get isPasswordConfirmed(): boolean {
    return this.#passwords[0].value === this.#passwords[1].value;
  }

  /** @param hasPassword whether the recorder has one, which stays unless another is typed */
  show(username: string, hasPassword: boolean): void {
    this.#username.value = username;
    this.emptyPasswords(hasPassword);
  }

  emptyPasswords(hasPassword: boolean): void {
    for (const field of this.#passwords) {
      field.value = '';
      field.placeholder = hasPassword ? DOTS : '';
    }
  }

  selectName(): void {
    this.#username.focus();
    this.#username.select();
  }

  lock(isNameLocked: boolean, arePasswordsLocked: boolean): void {
    this.#username.disabled = isNameLocked;
    for (const field of this.#passwords) field.disabled = arePasswordsLocked;
  }
}

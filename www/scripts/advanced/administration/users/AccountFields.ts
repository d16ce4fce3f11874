import { partOf } from '../../core/elements';
import type { ConfigPage } from '../ConfigPage';
import { PasswordFields } from '../PasswordFields';

type AccountFieldsConfig = { page: ConfigPage; form: HTMLElement; onInput: () => void };

/** The name and the password of an account, as they are typed. Without a new password, the old one stays. */
export class AccountFields {
  readonly #username: HTMLInputElement;
  readonly #password: PasswordFields;

  constructor({ page, form, onInput }: AccountFieldsConfig) {
    this.#username = partOf(form, '.username', HTMLInputElement);
    this.#username.addEventListener('input', onInput);
    this.#password = new PasswordFields(page, form, onInput);
  }

  /** Without a blank that was pasted with it. Nobody changes the name of an account by looking at it, whatever that is. */
  get username(): string {
    const { value, defaultValue } = this.#username;
    return value === defaultValue ? value : value.trim();
  }

  get password(): string {
    return this.#password.value;
  }

  get isPasswordTyped(): boolean {
    return this.#password.isTyped;
  }

  get isPasswordConfirmed(): boolean {
    return this.#password.isConfirmed;
  }

  /** @param hasPassword whether the recorder has one, which stays unless another is typed */
  show(username: string, hasPassword: boolean): void {
    this.#username.defaultValue = username;
    this.#username.value = username;
    this.#password.fill('', hasPassword);
  }

  /** What is typed stays. */
  setPasswordStored(hasPassword: boolean): void {
    this.#password.setStored(hasPassword);
  }

  dropPassword(): void {
    this.#password.drop();
  }

  selectName(): void {
    this.#username.focus();
    this.#username.select();
  }

  lock(isNameLocked: boolean, arePasswordsLocked: boolean): void {
    this.#username.disabled = isNameLocked;
    this.#password.setDisabled(arePasswordsLocked);
  }
}

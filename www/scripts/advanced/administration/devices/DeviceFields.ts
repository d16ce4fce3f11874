import { html, render } from 'lit-html';
import type { DeviceConfig } from '../../../api-v2/admin/DeviceConfig';
import type { DeviceTypeInfo } from '../../../api-v2/admin/DeviceTypeInfo';
import { partOf } from '../../core/elements';
import type { ConfigPage } from '../ConfigPage';
import { PasswordFields } from '../PasswordFields';
import { maskPassword, unmaskPassword } from './address';

/** How a recorder reaches a device. */
export type Access = Pick<DeviceConfig, 'hostName' | 'port' | 'username'>;

type Name = 'address' | 'port' | 'username';
type Texts = Readonly<Record<Name, string>>;

type DeviceFieldsConfig = {
  page: ConfigPage;
  form: HTMLElement;
  onInput: () => void;
  /** The user has chosen another type for a new device. */
  onType: (name: string) => void;
};

const EMPTY: Texts = { address: '', port: '', username: '' };

/** What is typed of a device. Whatever the user leaves alone goes back to the recorder as it came. */
export class DeviceFields {
  readonly #type: HTMLSelectElement;
  readonly #inputs: Readonly<Record<Name, HTMLInputElement>>;
  readonly #password: PasswordFields;
  #stored: Access | undefined;
  /** What the fields say without the user. */
  #filled = EMPTY;

  constructor({ page, form, onInput, onType }: DeviceFieldsConfig) {
    const field = (name: string) => {
      const input = partOf(form, `.${name}`, HTMLInputElement);
      input.addEventListener('input', onInput);
      return input;
    };
    this.#inputs = { address: field('address'), port: field('port'), username: field('username') };
    this.#password = new PasswordFields(page, form, onInput);
    this.#type = partOf(form, '.deviceType', HTMLSelectElement);
    this.#type.addEventListener('change', () => onType(this.#type.value));
    this.clear();
  }

  get type(): string {
    return this.#type.value;
  }

  get access(): Access {
    const { address, port, username } = this.#texts();
    const { hostName = '', port: storedPort = 0 } = this.#stored ?? {};
    const isMoved = address !== this.#filled.address;
    return {
      hostName: isMoved ? unmaskPassword(address.trim(), hostName) : hostName,
      port: this.#stored && port === this.#filled.port ? storedPort : port && Number(port),
      username: username === this.#filled.username ? username : username.trim(),
    };
  }

  /** Missing where none was typed: then the recorder keeps the one that it has. */
  get password(): string | undefined {
    const { value } = this.#password;
    return this.#stored && value === '' ? undefined : value;
  }

  get isEdited(): boolean {
    const texts = this.#texts();
    return this.#password.isTyped || names.some((name) => texts[name] !== this.#filled[name]);
  }

  get isComplete(): boolean {
    const { address, port } = this.#inputs;
    const hasPort = port.disabled || (port.value !== '' && port.validity.valid);
    return address.value.trim() !== '' && hasPort && this.#password.isConfirmed;
  }

  clear(): void {
    this.#stored = undefined;
    this.#drawTypes([], '');
    this.#fill(EMPTY);
    this.#password.fill('', false);
    this.#setDisabled(true);
  }

  /** Offers the usual log-in of devices of this type. */
  showNew(types: readonly DeviceTypeInfo[], { name, port, username, password }: DeviceTypeInfo): void {
    this.#stored = undefined;
    this.#drawTypes(types, name);
    this.#fill({ address: '', port: portText(port), username });
    this.#password.fill(password, false);
    this.#setDisabled(false, port === 0);
    this.#type.disabled = false;
    this.#inputs.address.focus();
  }

  showStored(device: DeviceConfig): void {
    this.#stored = device;
    this.#drawTypes([{ name: device.type }], device.type);
    this.#fill(textsOf(device));
    this.#password.fill('', true);
    this.#setDisabled(false, device.port === 0);
  }

  /** The recorder has got the new device. What the user has typed since stays. */
  setListed(device: DeviceConfig): void {
    this.follow(device);
    this.#password.setStored(true);
    this.#type.disabled = true;
  }

  /** The recorder tells more of the same device. What the user has typed stays. */
  follow(device: DeviceConfig): void {
    const texts = this.#texts();
    const news = textsOf(device);
    for (const name of names) {
      const isTyped = texts[name] !== this.#filled[name];
      if (!isTyped && texts[name] !== news[name]) this.#inputs[name].value = news[name];
    }
    this.#stored = device;
    this.#filled = news;
  }

  #texts(): Texts {
    const { address, port, username } = this.#inputs;
    return { address: address.value, port: port.value, username: username.value };
  }

  #fill(texts: Texts): void {
    this.#filled = texts;
    for (const name of names) this.#inputs[name].value = texts[name];
  }

  #drawTypes(types: readonly Pick<DeviceTypeInfo, 'name'>[], chosen: string): void {
    render(
      types.map(({ name }) => html`<option .value=${name}>${name}</option>`),
      this.#type,
    );
    this.#type.value = chosen;
  }

  #setDisabled(isDisabled: boolean, hasNoPort = false): void {
    for (const field of Object.values(this.#inputs)) field.disabled = isDisabled;
    this.#password.setDisabled(isDisabled);
    this.#inputs.port.disabled ||= hasNoPort;
    this.#type.disabled = true;
  }
}

const names = ['address', 'port', 'username'] as const;

const portText = (port: DeviceConfig['port']): string => (port ? `${port}` : '');

const textsOf = ({ hostName, port, username }: Access): Texts => ({
  address: maskPassword(hostName),
  port: portText(port),
  username,
});

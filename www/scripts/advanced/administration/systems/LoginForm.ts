import { publish } from '../../core/bus';
import { partOf } from '../../core/elements';
import type { SystemRecord } from '../../core/records';
import { checkForToken, getServerInfo } from '../../state/queries';
import { state } from '../../state/state';
import { askToLogOut } from '../../systems/askToLogOut';
import { progressOf } from '../../systems/connectSystem';
import { askForPassword, logIn } from '../../systems/logIn';
import { refusalTextOf } from '../../systems/refusalTextOf';
import type { ConfigPage } from '../ConfigPage';
import { connectionStatusOf } from '../connectionStatus';
import { passwordLostText } from '../PasswordFields';
import {
  choiceFor,
  hasPassthrough,
  type LoginChoice,
  logInWithKept,
  storeAutomaticLogin,
  storeChoice,
} from './loginChoices';

const choices = ['passthrough', 'prompt', 'credentials'] as const;

/** Says how the client logs in to one system. What is typed goes to that system alone. */
export class LoginForm {
  readonly #container: HTMLElement;
  readonly #form: HTMLFormElement;
  readonly #username: HTMLInputElement;
  readonly #password: HTMLInputElement;
  readonly #notice: HTMLElement;
  readonly #apply: HTMLButtonElement;
  readonly #radios: Record<LoginChoice, HTMLInputElement>;
  #system: SystemRecord | undefined;

  constructor(page: ConfigPage) {
    const { container } = page;
    this.#container = container;
    this.#form = partOf(container, 'form', HTMLFormElement);
    this.#username = partOf(container, '#username', HTMLInputElement);
    this.#password = partOf(container, '#password', HTMLInputElement);
    this.#notice = partOf(container, '.loginNotice');
    this.#apply = partOf(container, '#applyButton', HTMLButtonElement);
    const radio = (choice: LoginChoice) => partOf(container, `#${choice}`, HTMLInputElement);
    this.#radios = {
      passthrough: radio('passthrough'),
      prompt: radio('prompt'),
      credentials: radio('credentials'),
    };
    this.#form.addEventListener('input', () => {
      this.#tell('');
      this.update();
    });
    this.#form.addEventListener('submit', (event) => {
      event.preventDefault();
      if (!this.#system || this.#apply.disabled) return;
      // Another password takes nothing from its user.
      const { username } = this.#system.server;
      if (this.#choice === 'credentials' && this.#username.value.trim() === username) this.#save();
      else askToLogOut([this.#system], () => this.#save());
    });
    partOf(container, '#cancelButton').addEventListener('click', () => {
      if (this.#system) this.show(this.#system);
    });
    page.onLeft(() => {
      const isRefused = this.#notice.textContent !== ''; // whoever comes back reads why, and not to type it again
      if (!this.#isBusy && !isRefused && this.#password.value !== '') this.#tell(passwordLostText());
      this.#password.value = '';
      this.update();
    });
    // Screen readers pass over what is written into a hidden page.
    page.whileShown(() => this.#tell(this.#notice.textContent));
  }

  namePassthrough(name: string): void {
    const label = this.#radios.passthrough.parentElement?.querySelector('.label');
    if (label) label.textContent = name;
  }

  /** Shows the choice that holds for a system. */
  show(system: SystemRecord): void {
    this.#system = system;
    const { server } = system;
    const { token } = state.localStorageInfo;
    const choice = choiceFor(server);
    this.#form.reset();
    this.#tell('');
    partOf(this.#container, '#hostName', HTMLInputElement).value = server.detailInfo?.address ?? '';
    partOf(this.#container, '#port', HTMLInputElement).value = `${server.detailInfo?.port ?? ''}`;
    this.#radios[choice].checked = true;
    if (choice === 'credentials') {
      this.#username.value =
        token.find(({ serverId }) => serverId === server.id)?.username ?? server.username;
    }
    this.update();
    this.#noteStored();
  }

  /** Whether the form holds something that would be lost with it, and that isn't just being tried. */
  get isEdited(): boolean {
    return (
      !this.#isBusy &&
      (this.#password.value !== '' ||
        this.#username.value !== this.#username.defaultValue ||
        choices.some((choice) => this.#radios[choice].checked !== this.#radios[choice].defaultChecked))
    );
  }

  /** What can be done with the form, by what is typed and by how its system is. */
  update(): void {
    const system = this.#system;
    if (!system) return;
    const isTyped = this.#choice === 'credentials';
    this.#form.hidden = getServerInfo(system.server) === undefined; // the web service may have it again later
    partOf(this.#container, '.chosenSystem').textContent = system.server.name;
    const isBusy = this.#isBusy;
    for (const field of [this.#username, this.#password]) {
      field.disabled = !isTyped;
      field.readOnly = isBusy; // a disabled one would lose the focus, and a wrong password has to be typed again
      if (!isTyped) field.value = '';
    }
    for (const choice of choices) this.#radios[choice].disabled = isBusy;
    if (!hasPassthrough(system.server)) this.#radios.passthrough.disabled = true;
    this.#apply.disabled = isBusy || (isTyped && !this.#isFilled);
  }

  /** Whether what is typed was typed for this system. */
  isFilledFor(system: SystemRecord): boolean {
    return this.#system === system && this.#choice === 'credentials' && this.#isFilled;
  }

  /** Logs in with what is typed. After a refusal it stays, so that it can be corrected. */
  async logIn(): Promise<void> {
    const system = this.#system;
    if (!system) return;
    const username = this.#username.value.trim(); // a blank may have been pasted with it
    const password = this.#password.value;
    this.#tell('');
    const { sessionId } = system.server;
    await logIn(system, { by: 'password', username, password, isCorrectedInPlace: true });
    const isConnected = progressOf(system) === 'loaded' && system.server.sessionId !== sessionId;
    const entry = getServerInfo(system.server);
    if (isConnected && !checkForToken(system.server.id)) storeAutomaticLogin(system.server);
    if (this.#system !== system) return;
    if (isConnected) this.#password.value = '';
    else if (entry?.loginError) {
      this.#tell(refusalTextOf(entry));
      if (document.activeElement === document.body) this.#password.focus();
    }
    this.update();
  }

  get #isBusy(): boolean {
    const entry = this.#system && getServerInfo(this.#system.server);
    return entry !== undefined && connectionStatusOf(entry).is === 'connecting';
  }

  get #choice(): LoginChoice | undefined {
    return choices.find((choice) => this.#radios[choice].checked);
  }

  get #isFilled(): boolean {
    return this.#username.value.trim() !== '' && this.#password.value !== '';
  }

  /** The system logs in anew, so that the choice is tried at once. The present log-in stays until it accepts what is typed. */
  #save(): void {
    const system = this.#system;
    const choice = this.#choice;
    if (!system || !choice) return;
    const { server } = system;
    if (choice !== 'credentials') publish('logoutServer', server.id);
    storeChoice(server, choice);
    this.#noteStored();
    if (choice === 'credentials') void this.logIn();
    else if (choice === 'prompt') askForPassword(system);
    else if (server.canAutoLogin) void logInWithKept(system);
    else publish('loadServer', server.id);
  }

  /** What the fields show now is what they are compared with later. */
  #noteStored(): void {
    this.#username.defaultValue = this.#username.value;
    for (const radio of Object.values(this.#radios)) radio.defaultChecked = radio.checked;
  }

  #tell(text: string): void {
    this.#notice.textContent = text;
  }
}

import { html, render } from 'lit-html';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import type { Order } from '../Order';
import type { Account } from './Accounts';

/**
 * The group that an account is to have, also while no list has it. Any text can be the name of a group, so a new one is told
 * apart by more than that, until a list has what was ordered. `usual`: which one that is shows when it is listed.
 */
export type GroupChoice =
  | { readonly is: 'none' | 'usual' }
  | { readonly is: 'new'; readonly order?: Order<Account> }
  | { readonly is: 'known'; readonly name: string };

const NEW = 'new';
const KNOWN = 'known ';

type GroupFieldsConfig = {
  form: HTMLElement;
  onChoose: (choice: GroupChoice) => void;
  onName: (name: string) => void;
  /** Not a number while the field is empty. */
  onPtzPriority: (value: number) => void;
};

type Shown = {
  choice: GroupChoice;
  /** Those to choose from. */
  offered: readonly UserGroup[];
  name: string;
  ptzPriority: number;
};

/** The choice of an account's group, with the group's name and PTZ priority. */
export class GroupFields {
  readonly #choice: HTMLSelectElement;
  readonly #name: HTMLInputElement;
  readonly #ptzPriority: HTMLInputElement;

  constructor({ form, onChoose, onName, onPtzPriority }: GroupFieldsConfig) {
    this.#choice = partOf(form, '.groupNames', HTMLSelectElement);
    this.#name = partOf(form, '.userGroupName', HTMLInputElement);
    this.#ptzPriority = partOf(form, '.ptzPriority', HTMLInputElement);
    this.#choice.addEventListener('change', () => {
      const { value } = this.#choice;
      onChoose(value === NEW ? { is: 'new' } : { is: 'known', name: value.slice(KNOWN.length) });
    });
    this.#name.addEventListener('input', () => onName(this.#name.value));
    this.#ptzPriority.addEventListener('input', () => onPtzPriority(this.#ptzPriority.valueAsNumber));
  }

  /** What stands there already isn't touched, nor is the cursor in it. */
  show({ choice, offered, name, ptzPriority }: Shown): void {
    this.#showChoice(choice, offered);
    if (this.#name.value !== name) this.#name.value = name;
    if (Object.is(this.#ptzPriority.valueAsNumber, ptzPriority)) return;
    this.#ptzPriority.value = `${ptzPriority}`;
  }

  /** Where a group isn't offered, none is chosen, and the user has to choose one. */
  #showChoice(choice: GroupChoice, offered: readonly UserGroup[]): void {
    const isLate = choice.is !== 'none' && offered.length === 0;
    const request = this.#choice.disabled ? '' : _('Choose a user group');
    render(
      html`
        <option class="nogroup" value="" hidden disabled>${isLate ? _('Loading…') : request}</option>
        ${offered.map(
          ({ name, isManaged }) => html`
            <option value=${KNOWN + name}>${isManaged ? `${name} ${_('(Managed)')}` : name}</option>
          `,
        )}
        <option value=${NEW}>${_('New User Group...')}</option>
      `,
      this.#choice,
    );
    const isOffered = choice.is === 'known' && offered.some(({ name }) => name === choice.name);
    const value = isOffered ? KNOWN + choice.name : choice.is === 'new' ? NEW : '';
    if (this.#choice.value !== value) this.#choice.value = value;
  }

  lock(isChoiceLocked: boolean, areSettingsLocked: boolean): void {
    this.#choice.disabled = isChoiceLocked;
    this.#name.disabled = areSettingsLocked;
    this.#ptzPriority.disabled = areSettingsLocked;
  }
}

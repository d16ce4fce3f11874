import { html, render } from 'lit-html';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import { _ } from '../../core/texts';
import { partOf } from '../partOf';

/** What the group choice says. Any text can be the name of a group, so a new one is told apart by more than that. */
export type GroupChoice = { readonly is: 'none' | 'new' } | { readonly is: 'known'; readonly name: string };

export const NO_GROUP: GroupChoice = { is: 'none' };
const NEW_GROUP: GroupChoice = { is: 'new' };

const optionFor = (choice: GroupChoice): string =>
  choice.is === 'known' ? `known ${choice.name}` : choice.is === 'new' ? 'new' : '';

type GroupFieldsConfig = {
  form: HTMLElement;
  onChoose: () => void;
  onName: (name: string) => void;
  /** Not a number while the field is empty. */
  onPtzPriority: (value: number) => void;
};

/** The choice of an account's group, with the group's name and PTZ priority. */
export class GroupFields {
  readonly #choice: HTMLSelectElement;
  readonly #name: HTMLInputElement;
  readonly #ptzPriority: HTMLInputElement;
  #offered: readonly GroupChoice[] = [];

  constructor({ form, onChoose, onName, onPtzPriority }: GroupFieldsConfig) {
    this.#choice = partOf(form, '.groupNames', HTMLSelectElement);
    this.#name = partOf(form, '.userGroupName', HTMLInputElement);
    this.#ptzPriority = partOf(form, '.ptzPriority', HTMLInputElement);
    this.#choice.addEventListener('change', onChoose);
    this.#name.addEventListener('input', () => onName(this.#name.value));
    this.#ptzPriority.addEventListener('input', () => onPtzPriority(this.#ptzPriority.valueAsNumber));
  }

  get choice(): GroupChoice {
    return this.#offered.find((choice) => optionFor(choice) === this.#choice.value) ?? NO_GROUP;
  }

  /** Where a group isn't offered, none is chosen. */
  choose(choice: GroupChoice): void {
    const isOffered = this.#offered.some((offered) => optionFor(offered) === optionFor(choice));
    this.#choice.value = isOffered ? optionFor(choice) : '';
  }

  /** The choice stays, if there is such a group still. */
  offer(groups: readonly UserGroup[]): void {
    const { choice } = this;
    this.#offered = [...groups.map(({ name }): GroupChoice => ({ is: 'known', name })), NEW_GROUP];
    render(
      html`
        <option class="nogroup" value="" hidden disabled></option>
        ${groups.map(
          ({ name, isManaged }) => html`
            <option value=${optionFor({ is: 'known', name })}>${isManaged ? `${name} ${_('(Managed)')}` : name}</option>
          `,
        )}
        <option value=${optionFor(NEW_GROUP)}>${_('New User Group...')}</option>
      `,
      this.#choice,
    );
    this.choose(choice);
  }

  /** What stands there already isn't touched, nor is the cursor in it. */
  show(name: string, ptzPriority: number): void {
    if (this.#name.value !== name) this.#name.value = name;
    if (Object.is(this.#ptzPriority.valueAsNumber, ptzPriority)) return;
    this.#ptzPriority.value = `${ptzPriority}`;
  }

  lock(isChoiceLocked: boolean, areSettingsLocked: boolean): void {
    this.#choice.disabled = isChoiceLocked;
    this.#name.disabled = areSettingsLocked;
    this.#ptzPriority.disabled = areSettingsLocked;
  }
}

import { rightsOf } from '../../../api-v2/permissions/rights';
import { listsOf } from '../../systems/systemLists';
import type { ConfigPage } from '../ConfigPage';
import type { Offered, Row } from './editGroup';
import { type Kind, kinds } from './groupRights';
import { areas, valuesOf } from './privileges';

/** What the user can tick of a group. */
export class OfferedRows {
  readonly #page: ConfigPage;
  /** The rows that stood there when the user began to change the group, of each kind as soon as its list has come. */
  #begunWith: { readonly [Of in Kind]?: ReadonlySet<string> } = {};

  constructor(page: ConfigPage) {
    this.#page = page;
  }

  /** To be called whenever the rows are drawn. */
  note(isGroupEdited: boolean): void {
    const whole = kinds.filter((kind) => this.#lists?.[kind].isSettled());
    const rows = Object.fromEntries(whole.map((kind) => [kind, new Set(this.#idsOf(kind))]));
    this.#begunWith = isGroupEdited ? { ...rows, ...this.#begunWith } : {};
  }

  get offered(): Offered {
    const { system } = this.#page;
    const own = system && rightsOf(system.server).group;
    return {
      privileges: areas.flatMap(valuesOf).filter((value) => own?.hasPermission(value)),
      cameras: this.#rowsOf('cameras'),
      softTriggers: this.#rowsOf('softTriggers'),
    };
  }

  /** The kinds whose list may still lack something. */
  get late(): readonly Kind[] {
    // Many systems have no soft triggers, and nobody waits until an empty list of them is believed.
    const hasNone = this.#lists?.softTriggers.isDoubted() && this.#idsOf('softTriggers').length === 0;
    return kinds.filter(
      (kind) => this.#lists?.[kind].isSettled() === false && !(kind === 'softTriggers' && hasNone),
    );
  }

  #rowsOf(kind: Kind): Row[] {
    const begunWith = this.#begunWith[kind];
    return this.#idsOf(kind).map((id) => ({ id, isNew: begunWith?.has(id) === false }));
  }

  #idsOf(kind: Kind): string[] {
    const { cameras = [], triggers = [] } = this.#page.system ?? {};
    return (kind === 'cameras' ? cameras : triggers).map(({ id }) => `${id}`);
  }

  get #lists() {
    const { system } = this.#page;
    if (!system) return undefined;
    const { cameras, triggers } = listsOf(system);
    return { cameras, softTriggers: triggers };
  }
}

import { rightsOf } from '../../../api-v2/permissions/rights';
import { listsOf } from '../../systems/systemLists';
import type { ConfigPage } from '../ConfigPage';
import { type Kind, kinds, type Offered } from './editGroup';
import { areas, valuesOf } from './privileges';

type Rows = { readonly [Of in Kind]: readonly string[] };

/** What the user can tick of a group. A camera that comes while they do so is theirs to tick: nobody may have seen its row. */
export class OfferedRows {
  readonly #page: ConfigPage;
  /** The rows that stood there when the user began to change the group, of each kind as soon as its list has come. */
  #begunWith: Partial<Rows> = {};

  constructor(page: ConfigPage) {
    this.#page = page;
  }

  /** To be called whenever the rows are drawn. */
  note(isGroupEdited: boolean): void {
    const rows = this.#rows;
    const whole = Object.fromEntries(
      kinds.filter((kind) => !this.late.includes(kind)).map((kind) => [kind, rows[kind]]),
    );
    this.#begunWith = isGroupEdited ? { ...whole, ...this.#begunWith } : {};
  }

  get offered(): Offered {
    const { system } = this.#page;
    const own = system && rightsOf(system.server).group;
    const rows = this.#rows;
    const { cameras = rows.cameras, softTriggers = rows.softTriggers } = this.#begunWith;
    return {
      privileges: areas.flatMap(valuesOf).filter((value) => own?.hasPermission(value)),
      cameras: rows.cameras.filter((id) => cameras.includes(id)),
      softTriggers: rows.softTriggers.filter((id) => softTriggers.includes(id)),
    };
  }

  /** The kinds whose list may still lack something. */
  get late(): readonly Kind[] {
    const { system } = this.#page;
    if (!system) return [];
    const { cameras, triggers } = listsOf(system);
    // Many systems have no soft triggers, and nobody waits until an empty list of them is believed.
    const hasNoTriggers = triggers.isDoubted() && system.triggers.length === 0;
    const isLate = { cameras: !cameras.isSettled(), softTriggers: !triggers.isSettled() && !hasNoTriggers };
    return kinds.filter((kind) => isLate[kind]);
  }

  get #rows(): Rows {
    const { cameras = [], triggers = [] } = this.#page.system ?? {};
    return { cameras: cameras.map(({ id }) => `${id}`), softTriggers: triggers.map(({ id }) => `${id}`) };
  }
}

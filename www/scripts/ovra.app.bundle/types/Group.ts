import type * as KZWEB2 from '../../api-v2';
import { GroupIconTypes } from './GroupTypes';

/** An item by the key of its recorder and its id there. */
export type GroupItemReference = { key: string; type: number };

/** A collection of cameras and other items, which several recorders may have in common. */
export class Group {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly items: readonly GroupItemReference[];
  /** One of `GroupIconTypes`, or whatever else the web service has sent. */
  readonly icon: number;

  constructor(
    id?: string,
    name?: string,
    description?: string,
    items?: readonly GroupItemReference[],
    icon?: number,
  ) {
    this.id = id || '';
    this.name = name || '';
    this.description = description || '';
    this.items = items || [];
    this.icon = icon || GroupIconTypes.none;
  }

  static fromKZWEB2Group({ id, name, description, items, icon }: KZWEB2.Group, serverKey: string): Group {
    const references = items.map((item) => ({ key: `${serverKey}|${item.id}`, type: item.type }));
    return new Group(`${id}`, name, description, references, icon);
  }

  /** What another recorder has in the same group is added; all else stays. */
  withItems(items: readonly GroupItemReference[]): Group {
    return new Group(this.id, this.name, this.description, [...this.items, ...items], this.icon);
  }

  /** Its folders and its name, each behind a "/". It means the same on every recorder and in every run. */
  get path(): string {
    return getGroupPath(this.id);
  }
}

/** An id begins with that of the session in which it was read, which must never be stored or logged. */
export const getGroupPath = (id: string): string => id.slice(id.indexOf('_') + 1);

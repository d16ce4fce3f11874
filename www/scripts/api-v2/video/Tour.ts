import type { ItemId } from '../ItemId';
import type { Service } from '../Service';

/** A folder of tours. The root folder is its own parent. */
export class TourFolder {
  constructor(
    public id: ItemId = '',
    public name = '',
    public parentId: ItemId = '',
  ) {}
}

/** One step of a tour. */
export class TourItem {
  /**
   * @param index the step's place; the steps of a tour may leave gaps
   * @param dwell how long the view stays, in seconds
   * @param view the name of the view
   */
  constructor(
    readonly index = 0,
    readonly dwell = 0,
    readonly view = '',
  ) {}
}

/** Views that are shown one after another. */
export class Tour {
  /** @param service null for a tour that another client pushed here */
  constructor(
    public name = '',
    public folder: TourFolder | null = null,
    public items: readonly TourItem[] = [],
    public description = '',
    public service: Service | null = null,
  ) {}
}

/** The place of one panel, in columns and rows of its layout. */
export class LayoutSlot {
  constructor(
    readonly top = 0,
    readonly left = 0,
    readonly width = 0,
    readonly height = 0,
  ) {}
}

/** A grid of `width` columns and `height` rows, divided into `length` panels. */
export class Layout {
  /**
   * @param aspectRatio width to height of one cell
   * @param ws whether it is meant for wide screens
   */
  constructor(
    readonly name = 'Unnamed',
    readonly width = 0,
    readonly height = 0,
    readonly length = 0,
    readonly slots: readonly LayoutSlot[] = [],
    readonly aspectRatio = 4 / 3,
    readonly ws = false,
  ) {}
}

export type DrawingContext = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/**
 * The picture that a player shows, or showed last: all of it, whatever the region of interest, with missing lines
 * doubled. It is the same object for every frame. It can still be drawn when the stream has gone, as long as the player
 * is there.
 */
export type Frame = {
  /** In pixels. */
  readonly width: number;
  readonly height: number;
  /** Draws the picture over the whole canvas of a context. */
  drawOn(context: DrawingContext): void;
  /**
   * Moves the picture out of its player, which must be about to go, into a box that it then fills, zoom included. There it
   * stands still for as long as the box does. That costs nothing, where a copy takes time.
   */
  moveTo(box: HTMLElement): void;
};

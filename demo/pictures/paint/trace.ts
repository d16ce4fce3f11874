/*
 * Turns outlines, flat lists of x and y in turn, into canvas paths and clips.
 */
import type { SKRSContext2D } from '@napi-rs/canvas';
import type { Outline } from '../space/outline';

/**
 * Adds to the current path, so callers begin it themselves and may join several outlines. An empty
 * outline becomes a lone point that encloses nothing.
 */
export function trace(context: SKRSContext2D, outline: Outline): void {
  context.moveTo(outline[0] ?? 0, outline[1] ?? 0);
  for (let index = 2; index < outline.length; index += 2) {
    context.lineTo(outline[index] ?? 0, outline[index + 1] ?? 0);
  }
  context.closePath();
}

/** Lets `paint` change nothing outside of an outline, if there is one. */
export function within(context: SKRSContext2D, outline: Outline | undefined, paint: () => void): void {
  context.save();
  if (outline) {
    context.beginPath();
    trace(context, outline);
    context.clip();
  }
  // Styles set in here are undone along with the clip.
  paint();
  context.restore();
}

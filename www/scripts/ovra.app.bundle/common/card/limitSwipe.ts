export type SwipeDirection = 'left' | 'right';

/** How far a card may follow the finger, in pixels, negative to the left. */
export const limitSwipe = (distance: number, directions: readonly SwipeDirection[]): number =>
  directions.includes(distance < 0 ? 'left' : 'right') ? distance : 0;

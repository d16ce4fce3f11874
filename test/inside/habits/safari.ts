import { type End, replace } from './replace';

/** Safari knows gestures of its own, and no pressure: a mouse has none there either. */
export function pressAsInSafari(): End {
  const ends = [
    replace(globalThis, 'GestureEvent', { value: class extends UIEvent {} }),
    replace(PointerEvent.prototype, 'pressure', { get: () => 0 }),
  ];
  return () => {
    for (const end of ends) end();
  };
}

type PointerReactions = Record<'pointermove' | 'pointerup' | 'pointercancel', (event: PointerEvent) => void>;

/** Hears what the finger, the pen or the mouse of `down` does next, each event once, until `signal` ends it. */
export function listenToPointer(down: PointerEvent, signal: AbortSignal, reactions: PointerReactions): void {
  let last: Event | undefined;
  for (const [type, react] of Object.entries(reactions)) {
    const listener = (event: Event) => {
      const isOwn = event instanceof PointerEvent && event.pointerId === down.pointerId;
      if (!isOwn || event === last) return;
      last = event;
      react(event);
    };
    const options = { capture: true, signal };
    window.addEventListener(type, listener, options);
    // An element that is taken off the page keeps its finger, and the window hears no more of it.
    down.target?.addEventListener(type, listener, options);
  }
}

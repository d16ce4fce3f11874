/** The fingers and buttons that are pressed, by their ids. */
const pressed = new Set<number>();

/** What goes on once nothing is pressed any more. */
const waiting = new Set<() => void>();

const everywhere = { capture: true, passive: true };

const release = ({ pointerId }: PointerEvent) => {
  if (pressed.delete(pointerId) && pressed.size === 0) {
    // The click that the release makes comes first.
    requestAnimationFrame(() => requestAnimationFrame(goOn));
  }
};

function goOn(): void {
  if (pressed.size > 0) return;
  for (const proceed of waiting) proceed();
  waiting.clear();
}

addEventListener('pointerdown', ({ pointerId }) => pressed.add(pointerId), everywhere);
addEventListener('pointerup', release, everywhere);
addEventListener('pointercancel', release, everywhere);
// A button that was let go outside of the window tells nobody.
addEventListener('pointermove', (event) => event.buttons === 0 && release(event), everywhere);

/**
 * Resolves as soon as nothing is pressed any more, since what a list brings must not move anything under a finger. Gives nothing
 * where there is nothing to wait for.
 */
export const untilReleased = (): Promise<void> | undefined =>
  pressed.size > 0 ? new Promise((resolve) => waiting.add(resolve)) : undefined;

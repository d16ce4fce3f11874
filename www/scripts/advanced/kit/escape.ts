import { isComposing } from '@brinmoor/presses';

/** What the Escape key ends: the first of these that there is, and of several of its kind the latest. */
const order = ['drag', 'menu', 'modalDialog', 'pageDialog'] as const;

type Endable = {
  readonly kind: (typeof order)[number];
  readonly end: () => void;
  readonly isSeen: () => boolean;
};

let endables: readonly Endable[] = [];

/**
 * Lets the Escape key end something for as long as it is there. One press ends one thing, and reaches nobody else.
 * @param isSeen says whether the user can see it at the moment: the key passes over what is open on a hidden page
 * @returns what to call when it has ended, in whatever way; also when it is brought to the front again
 */
export function endWithEscape(kind: Endable['kind'], end: () => void, isSeen = () => true): () => void {
  const endable = { kind, end, isSeen };
  if (endables.length === 0) addEventListener('keydown', onKeyDown, { capture: true });
  endables = [...endables, endable];
  return () => {
    endables = endables.filter((other) => other !== endable);
    if (endables.length === 0) removeEventListener('keydown', onKeyDown, { capture: true });
  };
}

/** Comes before all other handlers, and before what the browser does by itself with a `<dialog>`. */
function onKeyDown(event: KeyboardEvent): void {
  // Those who type Chinese or Japanese take back with Escape what they have begun.
  if (event.key !== 'Escape' || isComposing(event)) return;
  for (const kind of order) {
    const latest = endables.findLast((endable) => endable.kind === kind && endable.isSeen());
    if (!latest) continue;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!event.repeat) latest.end();
    return;
  }
}

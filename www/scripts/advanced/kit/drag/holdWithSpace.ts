import { formatString } from '@brinmoor/localization/formatString';
import { _ } from '../../core/texts';
import { endWithEscape } from '../escape';
import type { Cargo } from './Cargo';
import { findOwnTarget } from './dropTargets';

/** What the user has picked up with the space bar, until it is dropped or put back. */
let held: { readonly element: Element; readonly over: AbortController } | undefined;

/** Ends it without a drop. */
export const putBack = (): void => held?.over.abort();

/**
 * Drags by keyboard: the space bar picks up what has the focus, and on a drop target it drops what was picked up. Escape puts
 * it back, and so does the space bar where it was picked up.
 * @param load finds what can be dragged with an element
 */
export function holdWithSpace(
  source: HTMLElement,
  load: (pressed: Element) => { cargo: Cargo; element: HTMLElement } | undefined,
  signal?: AbortSignal,
): void {
  const onKeyDown = (event: KeyboardEvent) => {
    if (!isSpace(event) || !(event.target instanceof Element)) return;
    const loaded = load(event.target);
    if (loaded?.element !== event.target) return; // a button in it, perhaps, which has a use for the space bar itself
    event.preventDefault();
    const { cargo, element } = loaded;
    const isBack = held?.element === element && !held.over.signal.aborted;
    putBack();
    if (isBack) return;
    const over = new AbortController();
    held = { element, over };
    hold(cargo, element, over);
  };
  source.addEventListener('keydown', onKeyDown, { signal });
}

/** Tells that the user holds something, and drops it on the target where the space bar is pressed next, until `over` is aborted. */
function hold(cargo: Cargo, element: HTMLElement, over: AbortController): void {
  const { signal } = over;
  const leaveEscape = endWithEscape('drag', () => over.abort());
  signal.addEventListener('abort', () => {
    leaveEscape();
    tell('');
  });
  const dropWithSpace = (event: KeyboardEvent) => {
    if (!isSpace(event) || !(event.target instanceof Element)) return;
    const target = findOwnTarget(event.target, cargo);
    if (!target) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    over.abort();
    // What has left the page, as with a log-out, can't be dropped any more.
    if (element.isConnected) target.onDrop(cargo);
  };
  // Comes before all others, since a panel can be dragged as well.
  addEventListener('keydown', dropWithSpace, { capture: true, signal });
  tell(
    formatString(_('You hold “{0}”. The space bar drops it on a panel, Escape puts it back.'), [
      nameOf(cargo),
    ]),
  );
}

function nameOf(cargo: Cargo): string {
  if (cargo.kind === 'camera') return cargo.camera.name;
  if (cargo.kind === 'map') return cargo.map.name;
  if (cargo.kind === 'audioInput') return cargo.input.name;
  if (cargo.kind === 'system') return cargo.system.server.name;
  if (cargo.kind === 'group') return cargo.group.name;
  return cargo.item && 'name' in cargo.item
    ? cargo.item.name
    : formatString(_('Panel {0}'), [Number(cargo.from) + 1]);
}

let notice: HTMLElement | undefined;

/** Says it on the page, and to those who hear it. */
function tell(text: string): void {
  if (!notice) {
    if (!text) return;
    notice = document.createElement('p');
    notice.className = 'heldNotice';
    notice.role = 'status';
    document.body.append(notice);
  }
  notice.textContent = text;
}

/** Whether a key is the space bar alone, and nobody has used it yet. */
const isSpace = ({ key, ctrlKey, altKey, metaKey, repeat, defaultPrevented }: KeyboardEvent): boolean =>
  key === ' ' && !(ctrlKey || altKey || metaKey || repeat || defaultPrevented);

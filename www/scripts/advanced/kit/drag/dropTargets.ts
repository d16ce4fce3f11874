import type { Cargo } from './Cargo';

export type DropTarget = {
  /** Where it says no, an element around this one may take the cargo. */
  accepts: (cargo: Cargo) => boolean;
  onDrop: (cargo: Cargo) => void;
};

const targets = new WeakMap<Element, DropTarget>();

/** Lets an element take what is dropped on it, or on anything in it. */
export function makeDropTarget(element: Element, target: DropTarget, signal?: AbortSignal): void {
  targets.set(element, target);
  signal?.addEventListener('abort', () => targets.delete(element), { once: true });
}

/** The innermost target that takes the cargo at a place of the window. */
export function findDropTarget(x: number, y: number, cargo: Cargo): [Element, DropTarget] | undefined {
  for (let element = document.elementFromPoint(x, y); element; element = element.parentElement) {
    const target = targets.get(element);
    if (target?.accepts(cargo)) return [element, target];
  }
  return undefined;
}

/** The element itself, where it takes the cargo. */
export function findOwnTarget(element: Element, cargo: Cargo): DropTarget | undefined {
  const target = targets.get(element);
  return target?.accepts(cargo) ? target : undefined;
}

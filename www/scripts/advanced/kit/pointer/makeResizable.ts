import { type Edge, type EdgeName, type Edges, type Size, sizeAfter } from './edges';
import { onPress } from './onPress';
import { steerWithKeys } from './steerWithKeys';

export type { Size } from './edges';

export type Resizing = {
  edges: Edges;
  /** The class of an outline that shows where the edge goes. The element itself then changes only at the end. */
  outline?: string;
  /** Comes with every change of the element's size on the way. */
  onStep?: (size: Size) => void;
  /** The user has given the element this size. */
  onEnd?: (size: Size) => void;
  signal?: AbortSignal;
};

/**
 * Lets the user resize an element by its edges, with the pointer or the arrow keys, and by the corner between two of them.
 * Only the width and the height change, so the element must be held at the opposite edges. Escape undoes what is under way.
 */
export function makeResizable(element: HTMLElement, resizing: Resizing): void {
  const edges = Object.entries(resizing.edges) as [EdgeName, Edge][];
  for (const [name, edge] of edges) {
    const handle = addHandle(element, resizing, { [name]: edge });
    const onChange = (size: Size) => {
      apply(element, { [name]: edge }, size);
      resizing.onStep?.(size);
      resizing.onEnd?.(size);
    };
    steerWithKeys(handle, element, name, edge, onChange, resizing.signal);
  }
  if (edges.length === 2) addHandle(element, resizing, resizing.edges);
}

/** Adds what the pointer takes to move one edge, or two at their corner. */
function addHandle(element: HTMLElement, resizing: Resizing, edges: Edges): HTMLElement {
  const { outline, onStep, onEnd, signal } = resizing;
  const handle = document.createElement('div');
  handle.className = ['resizeHandle', ...Object.keys(edges)].join(' ');
  element.append(handle);
  signal?.addEventListener('abort', () => handle.remove(), { once: true });

  const begin = () => {
    const before = { width: element.offsetWidth, height: element.offsetHeight };
    const { width, height } = element.style;
    const frame = outline === undefined ? undefined : createOutline(outline);
    let size: Size = before;
    return {
      onStart: () => frame && document.body.append(frame),
      onStep: (by: { dx: number; dy: number }) => {
        size = sizeAfter(edges, before, by);
        if (frame) return placeOutline(frame, element, edges, size);
        apply(element, edges, size);
        onStep?.(size);
      },
      onEnd: (isDone: boolean) => {
        frame?.remove();
        if (isDone) {
          apply(element, edges, size);
          onEnd?.(size);
        } else if (!frame) {
          Object.assign(element.style, { width, height });
          onStep?.(before);
        }
      },
    };
  };
  onPress(handle, begin, { signal });
  return handle;
}

/** Leaves alone the side that no edge has changed, which may follow the content. */
function apply({ style }: HTMLElement, edges: Edges, { width, height }: Size): void {
  if (edges.left || edges.right) style.width = `${width}px`;
  if (edges.top || edges.bottom) style.height = `${height}px`;
}

function createOutline(className: string): HTMLElement {
  const frame = document.createElement('div');
  frame.className = `resizeOutline ${className}`;
  return frame;
}

function placeOutline({ style }: HTMLElement, element: HTMLElement, edges: Edges, size: Size): void {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  style.left = `${edges.left ? right - size.width : left}px`;
  style.top = `${edges.top ? bottom - size.height : top}px`;
  style.width = `${size.width}px`;
  style.height = `${size.height}px`;
}

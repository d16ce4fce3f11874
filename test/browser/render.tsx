import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { onTestFinished } from 'vitest';

export type Rendered = {
  container: HTMLElement;
  /** Draws something else in the same place, as a parent does that gives new inputs. */
  redraw(next: ReactNode): void;
  unmount(): void;
};

/** Mounts a component on the page of the running test, and unmounts it after the test. */
export function render(content: ReactNode): Rendered {
  const container = document.body.appendChild(document.createElement('div'));
  const root = createRoot(container);
  const redraw = (next: ReactNode) => flushSync(() => root.render(next));
  const unmount = () => {
    flushSync(() => root.unmount());
    container.remove();
  };
  onTestFinished(unmount);
  redraw(content);
  return { container, redraw, unmount };
}

import { onTestFinished } from 'vitest';
import { publish } from '../../core/bus';
import { mode } from '../../core/types';

/** An element for a panel of the running test. When that ends, the signal takes the panel away, and the mode is as before. */
export function addPanelNode(): { node: HTMLElement; signal: AbortSignal } {
  const node = document.createElement('div');
  document.body.append(node);
  const life = new AbortController();
  onTestFinished(() => {
    life.abort();
    node.remove();
    publish('modeChange', mode.configuration);
  });
  return { node, signal: life.signal };
}

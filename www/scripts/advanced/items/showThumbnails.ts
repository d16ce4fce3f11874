import { handOf } from '@brinmoor/presses';
import { Camera } from '../../api-v2/video/Camera';
import { loadQuietly } from '../kit/loadLate';
import type { Tree } from '../kit/tree/Tree';

/** Pixels between the pointer and the left edge of the picture. */
const DISTANCE = 10;

/** Shows a small still picture of the camera on whose row the pointer rests. */
export function showThumbnails(tree: Tree): void {
  let row: Element | null = null;
  let leaving = new AbortController();
  const leave = () => {
    row = null;
    leaving.abort();
  };

  tree.node.addEventListener('pointerover', (event) => {
    const { target, clientX, buttons } = event;
    const reached = target instanceof Element ? target.closest('[role=treeitem]') : null;
    if (reached === row) return;
    leave();
    row = reached;
    if (!reached || handOf(event) === 'finger' || buttons !== 0) return;
    const camera = tree.itemAt(reached);
    if (!(camera instanceof Camera)) return;
    leaving = new AbortController();
    // It rejects when the pointer leaves, and then nothing is left to do.
    const { signal } = leaving;
    loadQuietly(() => import('./hoverThumbnail'))
      .then((loaded) => loaded?.showThumbnail(camera, reached, clientX + DISTANCE, signal))
      .catch(() => undefined);
  });
  tree.node.addEventListener('pointerleave', leave);
  tree.node.addEventListener('pointerdown', () => leaving.abort());
}

import type { End } from './replace';

/**
 * For those who ask the phone for larger text, web views of Android enlarge all text that they draw, whatever the style sheets say.
 * Canvases and the boxes around the text stay as they are.
 */
export function enlargeDrawnText(): End {
  const style = document.createElement('style');
  style.textContent = 'span:not(:has(*)) { zoom: 1.3; }';
  document.head.append(style);
  return () => style.remove();
}

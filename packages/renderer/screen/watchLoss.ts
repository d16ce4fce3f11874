/**
 * Calls back when a canvas has come back without its picture, until the returned function is called. Safari doesn't tell: it may have
 * lost the picture whenever nobody saw the page, and so each return counts.
 */
export function watchLoss(canvas: HTMLCanvasElement, onLoss: () => void): () => void {
  const watching = new AbortController();
  const { signal } = watching;
  const onVisibilityChange = () => document.hidden || onLoss();
  if ('oncontextrestored' in canvas) canvas.addEventListener('contextrestored', onLoss, { signal });
  else document.addEventListener('visibilitychange', onVisibilityChange, { signal });
  return () => watching.abort();
}

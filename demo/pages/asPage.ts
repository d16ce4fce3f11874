import type { Answer } from '../steering';

/** Markup for a browser, which asks anew each time: a page that was kept would hold an old key or another language. */
export const asPage = (body: string, type = 'text/html'): Answer => ({
  body,
  headers: { 'Content-Type': `${type}; charset=utf-8`, 'Cache-Control': 'no-cache' },
});

// These run inside the page, as texts: they can't use anything else of this file, nor name a function within.

/** Gives the innermost element that is seen, fits the selector and bears the name. */
export function findElement(selector, name) {
  const found = [...document.querySelectorAll(selector)].filter(
    (element) =>
      element.checkVisibility({ visibilityProperty: true }) &&
      !element.closest('[inert], [aria-hidden="true"]') &&
      (!name ||
        element.getAttribute('aria-label') === name ||
        [element, ...(element.labels ?? [])].some((bearer) => {
          const copy = bearer.cloneNode(true);
          for (const glyph of copy.querySelectorAll('[aria-hidden="true"]')) glyph.remove();
          return copy.textContent.trim() === name;
        })),
  );
  return found.find((element) => !found.some((other) => other !== element && element.contains(other)));
}

/** Waits until nothing slides or fades any more, and that is painted. What turns for ever isn't waited for. */
export async function waitForRest() {
  const ending = document
    .getAnimations()
    .filter(
      ({ playState, effect }) => playState === 'running' && effect.getComputedTiming().endTime < Infinity,
    );
  await Promise.allSettled(ending.map(({ finished }) => finished));
  // WebKit's screenshot is what it has painted last.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
}

/** Collects what goes wrong in `pageErrors`, since WebKit's driver passes on nothing of the console. */
export function watchErrors() {
  if (window.pageErrors) return;
  const errors = [];
  window.pageErrors = errors;
  addEventListener(
    'error',
    ({ message, filename, lineno, target }) => {
      // Engines say so where a size that was told changes another one, and tell that one in the next frame.
      if (message?.startsWith('ResizeObserver loop')) return;
      errors.push(
        message ? `${message} (${filename}:${lineno})` : `Not loaded: ${target.src ?? target.href}`,
      );
    },
    true,
  );
  addEventListener('unhandledrejection', ({ reason }) => errors.push(`${reason}\n${reason?.stack ?? ''}`));
  addEventListener('securitypolicyviolation', ({ blockedURI }) => errors.push(`Forbidden: ${blockedURI}`));
  console.error = (...parts) => errors.push(parts.join(' '));
}

// These run inside the page, as texts: they can't use anything else of this file, nor name a function within.

/** Gives the innermost element that is seen, fits the selector and bears the name. */
export function findElement(selector, name) {
  const found = [...document.querySelectorAll(selector)].filter(
    (element) =>
      element.checkVisibility({ visibilityProperty: true }) &&
      !element.closest('[inert], [aria-hidden="true"]') &&
      (!name ||
        element.getAttribute('aria-label') === name ||
        [element, ...(element.labels ?? [])].some(({ textContent }) => textContent.trim() === name)),
  );
  return found.find((element) => !found.some((other) => other !== element && element.contains(other)));
}

/** Collects what goes wrong in `pageErrors`, since WebKit's driver passes on nothing of the console. */
export function watchErrors() {
  if (window.pageErrors) return;
  const errors = [];
  window.pageErrors = errors;
  addEventListener(
    'error',
    ({ message, filename, lineno, target }) =>
      errors.push(
        message ? `${message} (${filename}:${lineno})` : `Not loaded: ${target.src ?? target.href}`,
      ),
    true,
  );
  addEventListener('unhandledrejection', ({ reason }) => errors.push(`${reason}\n${reason?.stack ?? ''}`));
  addEventListener('securitypolicyviolation', ({ blockedURI }) => errors.push(`Forbidden: ${blockedURI}`));
  console.error = (...parts) => errors.push(parts.join(' '));
}

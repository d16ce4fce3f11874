/** What this browser can do. */

export const isCanvasSupport = (): boolean => 'CanvasRenderingContext2D' in globalThis;

let hasWebGl: boolean | undefined;

export function supportsWebGlCanvas(): boolean {
  hasWebGl ??= createsWebGl();
  return hasWebGl;
}

function createsWebGl(): boolean {
  try {
    return document.createElement('canvas').getContext('webgl') !== null;
  } catch {
    return false; // forbidden by the user, or by the driver
  }
}

/** A tablet of this kind calls itself a desktop computer, but none of those has a touch screen. */
export const isMobileSafari = (): boolean =>
  /iPhone|iPad|iPod/.test(navigator.userAgent) ||
  (/Macintosh/.test(navigator.userAgent) && navigator.maxTouchPoints > 1);

export const isAndroid = (): boolean => /Android/.test(navigator.userAgent);

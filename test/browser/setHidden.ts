import { onTestFinished } from 'vitest';

/** Hides the page, or shows it again, as a phone does whose screen goes off. */
export function setHidden(isHidden: boolean): void {
  Object.defineProperty(document, 'hidden', { configurable: true, value: isHidden });
  onTestFinished(() => void Reflect.deleteProperty(document, 'hidden'));
  document.dispatchEvent(new Event('visibilitychange'));
}

import { onTestFinished } from 'vitest';

/** Enlarges all text by a factor, as a phone does for those who ask for that, until the running test ends. */
export function enlargeText(factor: number): void {
  const root = document.documentElement;
  for (const [token, [value]] of [...root.computedStyleMap()]) {
    if (!token.startsWith('--type-')) continue;
    const enlarged = String(value).replace(/([\d.]+)px/g, (_, size) => `${factor * Number(size)}px`);
    root.style.setProperty(token, enlarged);
    onTestFinished(() => void root.style.removeProperty(token));
  }
}

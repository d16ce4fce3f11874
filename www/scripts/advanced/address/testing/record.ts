import { onTestFinished } from 'vitest';
import { subscribe } from '../../core/bus';
import type { MessageName } from '../../core/messages';

/** The messages of these names that come until the test ends, each with its arguments. Elements stand as their texts. */
export function record(...names: readonly MessageName[]): unknown[][] {
  const seen: unknown[][] = [];
  const ending = new AbortController();
  onTestFinished(() => ending.abort());
  for (const name of names) {
    subscribe(name, (...args: unknown[]) => seen.push([name, ...args.map(readElement)]), ending.signal);
  }
  return seen;
}

const readElement = (value: unknown): unknown =>
  value instanceof HTMLElement ? value.textContent.replace(/\s+/g, ' ').trim() : value;

import { useEffect, useEffectEvent } from 'react';
import type { PadKey } from './pickerState';

/** Lets the keys of a keyboard do what those of the number pad do, wherever the focus is. */
export function useNumberKeys(forward: 'nav' | 'done', onNumberKey: (key: PadKey) => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const key = readKey(event, forward);
    if (key === undefined) return;
    event.preventDefault(); // or Enter would also press the tab that has the focus
    onNumberKey(key);
  });
  useEffect(() => {
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

function readKey(event: KeyboardEvent, forward: 'nav' | 'done'): PadKey | undefined {
  const { key, target } = event;
  if (event.ctrlKey || event.altKey || event.metaKey) return undefined;
  if (/^\d$/.test(key)) return Number(key);
  if (key === 'Backspace') return 'X';
  // Whoever came by keyboard is still on the chosen tab, where Enter has nothing else to do.
  const isPressingButton = target instanceof HTMLButtonElement && target.ariaSelected !== 'true';
  return key === 'Enter' && !isPressingButton ? forward : undefined;
}

import { useEffect, useEffectEvent, useRef } from 'react';
import type { PadKey } from './pickerState';

/**
 * Lets the keys of a keyboard do what those of the number pad do, wherever the focus is.
 *
 * @param onEnter called for Enter, which leads on
 */
export function useNumberKeys(onNumberKey: (key: PadKey) => void, onEnter: () => void): void {
  /** What had the focus when a key was typed last. */
  const typedOn = useRef<EventTarget>(null);

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const { key, target } = event;
    if (event.ctrlKey || event.altKey || event.metaKey) return;
    if (key === 'Enter') {
      if (target !== typedOn.current && isForButton(target)) return;
      onEnter();
    } else {
      const padKey = readKey(key);
      if (padKey === undefined) return;
      typedOn.current = target;
      onNumberKey(padKey);
    }
    event.preventDefault(); // or Enter would also press what has the focus
  });
  useEffect(() => {
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

function readKey(key: string): PadKey | undefined {
  if (/^\d$/.test(key)) return Number(key);
  return key === 'Backspace' ? 'X' : undefined;
}

/** Whoever came by keyboard is still on the chosen tab, where Enter has nothing else to do. */
const isForButton = (target: EventTarget | null): boolean =>
  target instanceof HTMLButtonElement && target.getAttribute('aria-selected') !== 'true';

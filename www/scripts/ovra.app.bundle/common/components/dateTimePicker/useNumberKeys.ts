import { useEffect, useEffectEvent } from 'react';
import type { PadKey } from './pickerState';

/** Lets the keys of a keyboard do what those of the number pad do, wherever the focus is. */
export function useNumberKeys(forward: 'nav' | 'done', onNumberKey: (key: PadKey) => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.ctrlKey || event.altKey || event.metaKey) return;
    if (/^\d$/.test(event.key)) onNumberKey(Number(event.key));
    else if (event.key === 'Backspace') onNumberKey('X');
    else if (event.key === 'Enter' && !isPressingButton(event)) onNumberKey(forward);
  });
  useEffect(() => {
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}

/** The chosen tab still has the focus of whoever came by keyboard. There, Enter has nothing else to do. */
const isPressingButton = ({ target }: Event) =>
  target instanceof HTMLButtonElement && target.ariaSelected !== 'true';

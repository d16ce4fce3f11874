import { useEffect, useRef, useState } from 'react';

/**
 * The value as it was when it had last stayed the same for so many milliseconds.
 *
 * @param longest milliseconds after which one that never comes to rest is taken as it is
 */
export function useSettled<Value>(value: Value, milliseconds: number, longest: number): Value {
  const [settled, setSettled] = useState(value);
  const unsettledSince = useRef<number>(undefined);
  useEffect(() => {
    unsettledSince.current ??= performance.now();
    const rest = unsettledSince.current + longest - performance.now();
    const timer = setTimeout(
      () => {
        unsettledSince.current = undefined;
        setSettled(value);
      },
      Math.min(milliseconds, rest),
    );
    return () => clearTimeout(timer);
  }, [value, milliseconds, longest]);
  return settled;
}

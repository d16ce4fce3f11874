import { type RefObject, useInsertionEffect, useRef } from 'react';

/** Holds the newest value for those who outlive a render: a new callback function must not disturb a stream. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  // Earlier than every other effect, also than those of children.
  useInsertionEffect(() => {
    latest.current = value;
  });
  return latest;
}

import { createContext, useContext } from 'react';
import type { PickerState } from './pickerState';

/** What the picker shares with its header and its number pad. */
export const DateTimeContext = createContext<Pick<PickerState, 'picked' | 'editState'> | undefined>(
  undefined,
);

export function useDateTime() {
  const shared = useContext(DateTimeContext);
  if (!shared) throw new Error('The parts of the date-time picker exist only inside it.');
  return shared;
}

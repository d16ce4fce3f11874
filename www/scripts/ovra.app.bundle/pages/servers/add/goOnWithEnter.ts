import { isComposing } from '@brinmoor/presses';
import type { KeyboardEvent } from 'react';
import { type AddServerData, canAdd } from './AddServerData';

type Buttons = { test: HTMLButtonElement | null; confirm: HTMLButtonElement | null };

/** Enter, in whichever field, takes the next step: the test, the part of the log-in that is missing, the log-in. */
export function goOnWithEnter(
  event: KeyboardEvent<HTMLInputElement>,
  data: AddServerData,
  { test, confirm }: Buttons,
): void {
  // While a letter is being composed, Enter only chooses it.
  if (event.key !== 'Enter' || isComposing(event.nativeEvent)) return;
  event.preventDefault();
  if (event.repeat) return;
  const missing = event.currentTarget.form?.elements.namedItem(data.username ? 'password' : 'username');
  if (!data.authType) test?.click();
  else if (canAdd(data)) confirm?.click();
  else if (missing instanceof HTMLInputElement) missing.focus();
}

import { noop } from 'es-toolkit';
import type { Ref } from 'react';
import { type AddServerChange, writeFields } from './AddServerData';
import { testAddress } from './testAddress';
import { useAddressAttempt } from './useAddressAttempt';
import { VALIDATION_RESPONSE_STRINGS } from './validationResponseStrings';

export type UrlTestButtonProps = {
  url: string;
  /** Whether a test is running. */
  searching: boolean;
  disabled?: boolean;
  onChange: AddServerChange;
  /** Lets the form tap the button. */
  ref?: Ref<HTMLButtonElement>;
};

/** Gives what a test button does at a tap: it starts a test, or cancels the one that is running. */
export function useAddressTest({ url, searching, onChange }: UrlTestButtonProps): () => Promise<void> {
  const test = useAddressAttempt(url);
  return async () => {
    if (searching) {
      test.giveUp();
      return onChange('', 'serverResponse');
    }
    const signal = test.begin();
    onChange(VALIDATION_RESPONSE_STRINGS.searching, 'serverResponse');
    import('../../live/LivePage').catch(noop); // a newcomer's next page comes while the web service answers
    const found = await testAddress(url, signal);
    if (!signal.aborted) writeFields(onChange, found);
  };
}

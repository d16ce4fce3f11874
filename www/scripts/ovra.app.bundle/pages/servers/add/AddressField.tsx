/*
 * Draws the instructions, the address field and a status line below it, all from the address and
 * status that the parent passes in. Typing and key presses go back to the parent, so nothing
 * entered is kept here. The status decides whether the field is locked, focused or marked as
 * wrong.
 */
import { type KeyboardEvent, useEffect, useId, useRef } from 'react';
import { FormDescription } from '../../../common/FormDescription';
import { BusySpinner } from '../../../common/icons/BusySpinner';
import { Icon } from '../../../common/icons/Icon';
import { Icons } from '../../../common/icons/Icons';
import { HelperText } from '../../../common/inputs/HelperText';
import { Input } from '../../../common/inputs/Input';
import styles from './AddressField.module.css';
import type { AddressStatus } from './addressStatus';

type AddressFieldProps = {
  url: string;
  status: AddressStatus;
  onChange: (url: string) => void;
  onKeyDown: (event: KeyboardEvent<HTMLInputElement>) => void;
};

/** The address of a web service: how to write it, its field, and what has come of it. */
export function AddressField({ url, status: { state, text }, onChange, onKeyDown }: AddressFieldProps) {
  // Ties the field to the words of the status line, so that a screen reader reads them as its
  // description.
  const helperId = useId();
  const statusLine = useRef<HTMLDivElement>(null);
  // A failed log-in isn't among these, since the address itself was right: it gets the error icon
  // and colour below, but the address field is neither marked nor focused.
  const hasError = state === 'invalid' || state === 'failed' || state === 'empty';
  const isBadNews = hasError || state === 'loginFailed';

  useEffect(() => {
    // Runs when the words change, not at each drawing. With `nearest`, a line that is already in
    // full view doesn't move.
    if (text) statusLine.current?.scrollIntoView({ block: 'nearest' }); // a keyboard may leave little room
  }, [text]);

  return (
    <>
      <FormDescription>
        {KZ._(
          'Enter the address of your web service as a URL or as an IP address. A port follows the address after a colon.',
        )}
        <ul className={styles.examples} aria-label={KZ._('Examples')}>
          <li>https://video.example.com</li>
          <li>192.0.2.10:8080</li>
        </ul>
      </FormDescription>
      <Input
        className={styles.field}
        type="url"
        name="url"
        label={KZ._('Address')}
        value={url}
        autoComplete="section-url url"
        enterKeyHint="go"
        autoFocus={state === 'untested' || hasError} // so also after each test that has led nowhere
        disabled={state === 'searching'}
        hasError={hasError}
        aria-describedby={helperId}
        onChange={onChange}
        onKeyDown={onKeyDown}
      />
      <div ref={statusLine} className={styles.status} role="status" data-state={state}>
        {state === 'searching' && <BusySpinner className={styles.ring} />}
        {state === 'found' && <Icon icon={Icons.checkmark} className={styles.mark} />}
        {isBadNews && <Icon icon={Icons.error} className={styles.mark} />}
        <HelperText id={helperId} className={styles.words} description={text} hasError={isBadNews} />
      </div>
    </>
  );
}

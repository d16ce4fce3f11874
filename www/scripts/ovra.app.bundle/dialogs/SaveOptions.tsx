/*
 * Draws a group of radio rows and reports the chosen one as a pair of flags. The parent holds the
 * value: a row is selected when both of its flags equal those of keptFor, and a tap passes on the
 * flags without the row's text. Keys go to walkRows, except Tab, which is left to the browser.
 */
import { walkRows } from '../common/components/menus/walkRows';
import { PageSectionSelectDialogItem } from '../common/pageSections/PageSectionSelectDialogItem';
import type { KeptFor } from '../types/SecurityIntegrations';

/**
 * The pair of flags must differ from row to row, or two rows would be selected at once.
 */
const OPTIONS = [
  { text: KZ.N_("Don't keep"), saveCredentials: false, sessionOnly: false },
  { text: KZ.N_('Keep for this session'), saveCredentials: false, sessionOnly: true },
  { text: KZ.N_('Keep for 30 days'), saveCredentials: true, sessionOnly: false },
];

type SaveOptionsProps = { keptFor: KeptFor; onChange: (keptFor: KeptFor) => void };

/** Lets the user choose how long a log-in to a device is kept. */
export const SaveOptions = ({ keptFor, onChange }: SaveOptionsProps) => (
  <div
    role="radiogroup"
    aria-label={KZ._('Keep the login')}
    onKeyDown={(event) => event.key !== 'Tab' && walkRows(event)}
  >
    {OPTIONS.map(({ text, ...option }) => (
      <PageSectionSelectDialogItem
        key={text}
        value={text}
        description={KZ._(text)}
        isSelected={
          option.saveCredentials === keptFor.saveCredentials && option.sessionOnly === keptFor.sessionOnly
        }
        onTap={() => onChange(option)}
      />
    ))}
  </div>
);

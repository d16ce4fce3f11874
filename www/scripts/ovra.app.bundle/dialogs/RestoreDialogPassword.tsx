import { isComposing } from '@brinmoor/presses';
import { RevealableInput } from '../common/inputs/RevealableInput';
import styles from './RestoreDialog.module.css';

type RestoreDialogPasswordProps = {
  passphrase: string;
  onChange: (passphrase: string) => void;
  onEnter: () => void;
};

/** Asks for the passphrase of an encrypted backup. */
export const RestoreDialogPassword = ({ passphrase, onChange, onEnter }: RestoreDialogPasswordProps) => (
  <RevealableInput
    className={styles.passphrase}
    label={KZ.N_('Passphrase')}
    value={passphrase}
    onChange={onChange}
    onKeyDown={(event) => {
      // Enter also ends the composing of a letter.
      if (event.key === 'Enter' && !isComposing(event.nativeEvent)) onEnter();
    }}
  />
);

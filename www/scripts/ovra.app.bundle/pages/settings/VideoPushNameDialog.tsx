import { isComposing } from '@brinmoor/presses';
import { useState } from 'react';
import VideoPushActions from '../../actions/VideoPushActions';
import { TextButton } from '../../common/buttons/TextButton';
import { Dialog } from '../../common/components/Dialog';
import { TextInput } from '../../common/inputs/TextInput';

type VideoPushNameDialogProps = {
  /** The name that is set. */
  name: string;
  isReceiving: boolean;
  /** Set where the user has been asked for a name because this device is to receive. */
  startsReceiving: boolean;
  onClose: () => void;
};

/** Asks under which name others are to find this device. */
export function VideoPushNameDialog({
  name,
  isReceiving,
  startsReceiving,
  onClose,
}: VideoPushNameDialogProps) {
  const [text, setText] = useState(name);
  const isChanged = text !== name;

  const save = () => {
    VideoPushActions.setName(text);
    if (startsReceiving) VideoPushActions.setReceivingEnabled(true);
    onClose();
  };
  /** Whoever doesn't want to name this device doesn't want it to be found. */
  const cancel = () => {
    if (isReceiving && !name) VideoPushActions.setReceivingEnabled(false);
    onClose();
  };
  return (
    <Dialog
      title={KZ._('VideoPush Display Name')}
      onRequestClose={onClose}
      buttons={() => (
        <>
          <TextButton onTap={cancel}>{KZ._('Cancel')}</TextButton>
          <TextButton onTap={save} disabled={!isChanged}>
            {KZ._('OK')}
          </TextButton>
        </>
      )}
    >
      <TextInput
        label={KZ.N_('Display Name')}
        value={text}
        autoFocus
        autoCapitalize
        autoComplete
        autoCorrect
        spellCheck
        onChange={setText}
        onInput={setText}
        onKeyDown={(event) => {
          // Enter also ends the composing of a letter.
          if (event.key !== 'Enter' || !isChanged || isComposing(event.nativeEvent)) return;
          event.preventDefault(); // or it would press what has the focus after the dialog
          save();
        }}
      />
    </Dialog>
  );
}

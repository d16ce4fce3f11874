import { useEffect, useState } from 'react';
import SettingsActions from '../../../actions/SettingsActions';
import { TextButton } from '../../../common/buttons/TextButton';
import { Dialog } from '../../../common/components/Dialog';
import { NumberInput } from '../../../common/inputs/NumberInput';
import { MINUTES, readMinutes } from './readMinutes';

/** Milliseconds. Whoever empties the field is about to type another number, and needs no reminder yet. */
const REMINDER_DELAY = 500;

type ActivityTimeoutDialogProps = {
  /** The duration that is set. */
  minutes: number;
  onClose: () => void;
};

/** Asks after how many minutes live video is to stop. Only what the field shows can be saved. */
export function ActivityTimeoutDialog({ minutes, onClose }: ActivityTimeoutDialogProps) {
  const [text, setText] = useState(String(minutes));
  const isLeftEmpty = useIsLeftEmpty(text);
  const entered = readMinutes(text);
  const canSave = entered.state === 'valid' && entered.minutes !== minutes;
  const problem =
    entered.state === 'invalid' ? entered.problem : isLeftEmpty ? KZ._('* Please enter a number.') : '';

  const change = (typed: string) => {
    const read = readMinutes(typed);
    setText(read.state === 'valid' ? String(read.minutes) : typed);
  };
  const save = () => {
    if (!canSave) return;
    SettingsActions.updateInactivityTimeout(entered.minutes);
    onClose();
  };
  /** Whoever has switched the timeout on, but names no duration, doesn't want it. */
  const cancel = () => {
    if (minutes <= 0) SettingsActions.setInactivityTimeoutEnabled(false);
    onClose();
  };
  return (
    <Dialog
      title={KZ._('Disconnect Live Streams After')}
      onRequestClose={onClose}
      buttons={() => (
        <>
          <TextButton onTap={cancel}>{KZ._('Cancel')}</TextButton>
          <TextButton onTap={save} disabled={!canSave}>
            {KZ._('OK')}
          </TextButton>
        </>
      )}
    >
      <NumberInput
        {...MINUTES}
        label={KZ.N_('Time')}
        units={KZ._('Minute(s)')}
        value={text}
        hasError={problem !== ''}
        helperText={problem}
        autoFocus
        onChange={change}
        onEnter={save}
      />
    </Dialog>
  );
}

function useIsLeftEmpty(text: string): boolean {
  const [isLeft, setIsLeft] = useState(false);
  useEffect(() => {
    if (text !== '') return;
    const reminder = setTimeout(() => setIsLeft(true), REMINDER_DELAY);
    return () => {
      clearTimeout(reminder);
      setIsLeft(false);
    };
  }, [text]);
  return isLeft && text === '';
}

import { isComposing } from '@brinmoor/presses';
import { useId, useState } from 'react';
import { TextButton } from '../buttons/TextButton';
import { Dialog } from '../components/Dialog';
import { Input } from '../inputs/Input';
import type { TextInputType } from '../inputs/TextInputType';
import styles from './PageSectionTextInputDialog.module.css';

type PageSectionTextInputDialogProps = {
  type: TextInputType;
  /** Names the field, and the dialog where there is no `title`. Translated or not. */
  name?: string;
  /** Translated or not. */
  title?: string;
  /** Explains above the field what to enter. Translated or not. */
  description?: string;
  value?: string;
  /** Set where the text may not be blank. */
  isRequired?: boolean | undefined;
  /** The dialog is to end, with the new text, or with `value` where nothing is to change. */
  onDismiss: (text: string) => void;
};

/** Lets a line of text be edited. */
export function PageSectionTextInputDialog({
  type,
  name = '',
  title = '',
  description = '',
  value = '',
  isRequired = false,
  onDismiss,
}: PageSectionTextInputDialogProps) {
  const descriptionId = useId();
  const [initial] = useState(value);
  const [text, setText] = useState(value);
  const canBeTaken = text !== initial && !(isRequired && text.trim() === '');
  const cancel = () => onDismiss(value); // it may have changed behind the dialog, and must not change back
  return (
    <Dialog
      title={KZ._(title || name) || undefined}
      onRequestClose={cancel}
      buttons={() => (
        <>
          <TextButton onTap={cancel}>{KZ._('Cancel')}</TextButton>
          <TextButton onTap={() => onDismiss(text)} disabled={!canBeTaken}>
            {KZ._('OK')}
          </TextButton>
        </>
      )}
    >
      {description && (
        <p id={descriptionId} className={styles.description}>
          {KZ._(description)}
        </p>
      )}
      <Input
        type={type}
        label={name}
        aria-describedby={description ? descriptionId : undefined}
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
          if (event.key !== 'Enter' || !canBeTaken || isComposing(event.nativeEvent)) return;
          event.preventDefault(); // or it would press what has the focus after the dialog
          onDismiss(text);
        }}
      />
    </Dialog>
  );
}

import ApplicationActions from '../../actions/ApplicationActions';
import { useStores } from '../../libs/useStores';
import ApplicationStore from '../../stores/ApplicationStore';
import { type MessageDialogData, MessageDialogTypes } from '../../types/MessageDialog';
import { TextButton } from '../buttons/TextButton';
import { Dialog } from './Dialog';
import { DialogLine } from './DialogLine';
import styles from './MessageDialog.module.css';

/** The texts of the buttons. A message that only informs has no `no`. */
function getAnswers({ type, choices, customOkButtonText, customCancelButtonText }: MessageDialogData) {
  if (choices) return { no: KZ._('Cancel') };
  if (type === MessageDialogTypes.OK_CANCEL) return { no: KZ._('Cancel'), yes: KZ._('OK') };
  if (type === MessageDialogTypes.YES_NO) return { no: KZ._('No'), yes: KZ._('Yes') };
  if (type === MessageDialogTypes.CUSTOM && customOkButtonText && customCancelButtonText) {
    return { no: customCancelButtonText, yes: customOkButtonText };
  }
  return { yes: KZ._('OK') };
}

function answer(choose: (message: MessageDialogData) => MessageDialogData['onOK']): void {
  const message = ApplicationStore.getMessageDialogData();
  if (!message) return;
  try {
    choose(message)?.(message.data);
  } finally {
    // The answer may have brought up the next message.
    if (ApplicationStore.getMessageDialogData() === message) ApplicationActions.hideMessageDialog();
  }
}
const agree = () => answer(({ onOK }) => onOK);
const refuse = () => answer(({ onCancel }) => onCancel);

/** Shows the message that the application has for the user. There is one for the whole application. */
export function MessageDialog() {
  const { message } = useStores(() => ({
    message: ApplicationStore.getMessageDialogData(),
  }));
  if (!message) return null;

  const { no, yes } = getAnswers(message);
  const { title, message: text, choices } = message;
  return (
    <Dialog
      key={text} // the next message has the focus anew: the key that answers one must not answer both
      title={choices ? text : title}
      onRequestClose={refuse}
      buttons={() => (
        <>
          {no && <TextButton onTap={refuse}>{no}</TextButton>}
          {yes && <TextButton onTap={agree}>{yes}</TextButton>}
        </>
      )}
    >
      {choices
        ? choices.map(({ text: choice, onChoose }) => (
            <DialogLine key={choice} className={styles.choice} onTap={() => answer(() => onChoose)}>
              {choice}
            </DialogLine>
          ))
        : text}
    </Dialog>
  );
}

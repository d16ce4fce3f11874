import ApplicationActions from '../actions/ApplicationActions';
import { appFlux } from '../libs/appFlux';
import { runLater } from '../libs/flux/runLater';
import ApplicationStore from '../stores/ApplicationStore';
import type { MessageDialogData } from '../types/MessageDialog';

/** Those that the user hasn't answered, the eldest first. */
let messages: readonly MessageDialogData[] = [];

ApplicationStore.listen(showNext);
appFlux.listenTo(ApplicationActions.resetAllData, () => {
  messages = [];
});

/**
 * Tells the user what must not be missed. The message waits until no other is shown, and stays until it is answered,
 * also on another page.
 */
export function tellInTurn(message: string): void {
  const end = () => {
    messages = messages.filter((each) => each !== data);
  };
  const data = { message, onOK: end, onCancel: end, outlivesPage: true };
  messages = [...messages, data];
  showNext();
}

/** One that another message has replaced comes back after it. */
function showNext(): void {
  if (messages.length === 0 || ApplicationStore.getMessageDialogData()) return;
  runLater(() => {
    const [next] = messages;
    if (next && !ApplicationStore.getMessageDialogData()) ApplicationActions.showMessageDialog(next);
  });
}

import ApplicationActions from '../actions/ApplicationActions';
import ApplicationStore from '../stores/ApplicationStore';

/** Those that the user hasn't answered, the eldest first. */
const messages: { message: string; onOK(): void; onCancel(): void }[] = [];

let stopFollowing: (() => void) | undefined;

/**
 * Tells the user what must not be missed. The message waits until no other is shown, and stays until it is answered,
 * also on another page.
 */
export function tellInTurn(message: string): void {
  const end = () => void messages.splice(messages.indexOf(entry), 1);
  const entry = { message, onOK: end, onCancel: end };
  messages.push(entry);
  stopFollowing ??= ApplicationStore.listen(showNext);
  showNext();
}

/** A page change takes the dialog away, and another message takes its place: the one that was there comes back. */
function showNext(): void {
  const [next] = messages;
  if (next) {
    if (!ApplicationStore.getMessageDialogData()) ApplicationActions.showMessageDialog.defer(next);
    return;
  }
  stopFollowing?.();
  stopFollowing = undefined;
}

import { untilReleased } from '@brinmoor/presses';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { runLater } from '../libs/flux/runLater';
import ApplicationStore from '../stores/ApplicationStore';
import type { MessageDialogData } from '../types/MessageDialog';

/** `server` is the recorder that it is about, if any. */
type Message = MessageDialogData & { server?: KZWEB2.Server };

/** Those that the user hasn't answered, the eldest first. */
let messages: readonly Message[] = [];

const deletedServices = new WeakSet<KZWEB2.Service>();

ApplicationStore.listen(showNext);
appFlux.listenTo(ServiceActions.deleteService, (service) => deletedServices.add(service));
appFlux.listenTo(ApplicationActions.resetAllData, () => {
  messages = [];
});

/** Tells the user what must not be missed about a recorder. */
export function tellInTurn(message: string, server: KZWEB2.Server): void {
  showInTurn({ message, server });
}

/**
 * Shows a message that comes by itself. It waits until no other is shown, and stays until it is answered, also on another page.
 * Whoever deletes a web service meanwhile needs to hear nothing more of it.
 *
 * @returns takes it back
 */
export function showInTurn({ onOK, onCancel, ...message }: Message): () => void {
  const end = () => {
    messages = messages.filter((each) => each !== shown);
  };
  const shown: Message = {
    ...message,
    onOK(data) {
      end();
      onOK?.(data);
    },
    onCancel(data) {
      end();
      onCancel?.(data);
    },
    outlivesPage: true,
  };
  messages = [...messages, shown];
  showNext();
  return () => {
    end();
    if (ApplicationStore.getMessageDialogData() === shown) ApplicationActions.hideMessageDialog.defer();
  };
}

/** One that another message has replaced comes back after it. None takes the focus from what is being held. */
function showNext(): void {
  if (messages.length === 0 || ApplicationStore.getMessageDialogData()) return;
  const isReleased = untilReleased();
  if (isReleased) return void isReleased.then(showNext);
  runLater(() => {
    messages = messages.filter(({ server }) => !server || !deletedServices.has(server.service));
    const [next] = messages;
    if (next && !ApplicationStore.getMessageDialogData()) ApplicationActions.showMessageDialog(next);
  });
}

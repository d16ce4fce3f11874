import { untilReleased } from '@brinmoor/presses';
import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { runLater } from '../libs/flux/runLater';
import ApplicationStore from '../stores/ApplicationStore';
import type { MessageDialogData } from '../types/MessageDialog';

type Message = MessageDialogData & { server: KZWEB2.Server };

/** Those that the user hasn't answered, the eldest first. */
let messages: readonly Message[] = [];

const deletedServices = new WeakSet<KZWEB2.Service>();

ApplicationStore.listen(showNext);
appFlux.listenTo(ServiceActions.deleteService, (service) => deletedServices.add(service));
appFlux.listenTo(ApplicationActions.resetAllData, () => {
  messages = [];
});

/**
 * Tells the user what must not be missed. The message waits until no other is shown, and stays until it is answered,
 * also on another page. Whoever deletes a web service meanwhile needs to hear nothing more of it.
 *
 * @param server the recorder that it is about
 */
export function tellInTurn(message: string, server: KZWEB2.Server): void {
  const end = () => {
    messages = messages.filter((each) => each !== data);
  };
  const data = { message, server, onOK: end, onCancel: end, outlivesPage: true };
  messages = [...messages, data];
  showNext();
}

/** One that another message has replaced comes back after it. None takes the focus from what is being held. */
function showNext(): void {
  if (messages.length === 0 || ApplicationStore.getMessageDialogData()) return;
  const isReleased = untilReleased();
  if (isReleased) return void isReleased.then(showNext);
  runLater(() => {
    messages = messages.filter(({ server }) => !deletedServices.has(server.service));
    const [next] = messages;
    if (next && !ApplicationStore.getMessageDialogData()) ApplicationActions.showMessageDialog(next);
  });
}

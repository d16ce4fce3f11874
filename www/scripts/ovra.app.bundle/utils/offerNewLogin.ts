import { isPageRedirected } from '@brinmoor/chain/isPageRedirected';
import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import ApplicationStore from '../stores/ApplicationStore';
import { type MessageDialogData, MessageDialogTypes } from '../types/MessageDialog';

/**
 * Offers to load the page anew once a proxy wants another log-in for it: until then, every web service behind that is cut off. The
 * question goes when one is found again, since the user may have logged in in another window.
 */
export function offerNewLogin(): () => void {
  let question: MessageDialogData | undefined;
  const ask = async () => {
    if (question || !(await isPageRedirected()) || question) return;
    question = {
      type: MessageDialogTypes.YES_NO,
      message: KZ._('Your log-in has ended. Log in again now? What you have not saved here will be lost.'),
      onOK: () => location.reload(),
      outlivesPage: true,
    };
    ApplicationActions.showMessageDialog.defer(question);
  };
  const takeBack = () => {
    const isShown = question && ApplicationStore.getMessageDialogData() === question;
    if (isShown) ApplicationActions.hideMessageDialog.defer();
    question = undefined;
  };
  const unsubscribes = [
    appFlux.listenTo(ServiceActions.performAddressSelectionError, ask),
    appFlux.listenTo(ServiceActions.performAddressSelectionSuccess, takeBack),
  ];
  return () => {
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}

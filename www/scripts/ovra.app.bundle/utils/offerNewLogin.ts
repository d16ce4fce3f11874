import { isPageRedirected } from '@brinmoor/chain/isPageRedirected';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import type { PageType } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { MessageDialogTypes } from '../types/MessageDialog';
import { showInTurn } from './tellInTurn';

/**
 * Offers to load the page anew once a proxy wants another log-in for it: until then, every web service behind that is cut off. The
 * question goes when one is found again, since the user may have logged in in another window. Whoever declines is asked again on
 * another page: not everybody has a button to load it anew.
 */
export function offerNewLogin(): () => void {
  let takeBack: (() => void) | undefined;
  let declinedOn: PageType | undefined;
  const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
  const ask = async () => {
    if (takeBack || declinedOn === getPage() || !(await isPageRedirected()) || takeBack) return;
    takeBack = showInTurn({
      type: MessageDialogTypes.YES_NO,
      message: KZ._('Your log-in has ended. Log in again now? What you have not saved here will be lost.'),
      onOK: () => location.reload(),
      onCancel() {
        takeBack = undefined;
        declinedOn = getPage();
      },
    });
  };
  const onFound = () => {
    takeBack?.();
    takeBack = undefined;
    declinedOn = undefined;
  };
  const unsubscribes = [
    appFlux.listenTo(ServiceActions.performAddressSelectionError, ask),
    appFlux.listenTo(ServiceActions.performAddressSelectionSuccess, onFound),
  ];
  return () => {
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}

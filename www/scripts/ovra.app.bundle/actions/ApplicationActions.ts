import type * as KZWEB2 from '../../api-v2';
import { leaveByBrowserBack } from '../host/browserBackButton';
import { getPhoneShell } from '../host/phoneShell';
import { appFlux } from '../libs/appFlux';
import { AudioPlaybackController } from '../libs/audio/AudioPlaybackController';
import { credentials } from '../libs/device/credentials';
import { readRestoreFile } from '../libs/device/readRestoreFile';
import { Logger } from '../libs/Logger';
import type { PageType } from '../libs/PageTypes';
import { outdateStates } from '../libs/stateReports';
import type { InAppNotification } from '../types/InAppNotification';
import type { MessageDialogData } from '../types/MessageDialog';
import type { OvraBinaryModeSortType } from '../types/OvraBinaryModeSortTypes';
import type { SnackbarData } from '../types/Snackbar';
import type { StoredDocument } from '../types/StoredDocument';

const logger = Logger.getLogger('ApplicationActions');

/** Long enough to be felt in a pocket, too short to be taken for a call. In milliseconds. */
const VIBRATION = 200;

export type ConnectionReset = {
  /** The kind of network that the device has now. Without one nothing is reset. */
  connectionType?: string;
  /** The web services that are being connected anew. */
  enabledServices?: readonly KZWEB2.Service[];
};

/** What can happen to the shell around every page. */
class ApplicationActionSet {
  changePage(page: PageType) {
    return page;
  }

  removePageFromHistory(page: PageType) {
    return page;
  }

  /** Forgets the way back, but for where it began. */
  resetBackButtonQueue() {
    return {};
  }

  exitApplication() {
    const shell = getPhoneShell();
    if (shell) shell.exit?.();
    else leaveByBrowserBack();
    return {};
  }

  showNavigationDrawer(isShown: boolean) {
    return isShown;
  }

  setNavigationDrawerItemExpand(item: { id: string; expand: boolean }) {
    return item;
  }

  showMessageDialog(message: MessageDialogData) {
    return message;
  }

  hideMessageDialog() {
    return {};
  }

  setSnackbar(snackbar: SnackbarData) {
    return snackbar;
  }

  deleteSnackbar(id: string) {
    return id;
  }

  setInAppNotification(notification: InAppNotification) {
    return notification;
  }

  deleteInAppNotification(id: string) {
    return id;
  }

  /** What the screen says of doors and triggers is old from the pause on. */
  setRunState(isPaused: boolean) {
    if (isPaused) outdateStates();
    return isPaused;
  }

  resetConnection(reset: ConnectionReset) {
    return reset;
  }

  setOfflineState(isOffline: boolean) {
    return isOffline;
  }

  setIsLandscape(isLandscape: boolean) {
    return isLandscape;
  }

  setSharingState(isSharing: boolean) {
    return isSharing;
  }

  setContextMenuDisplay(isShown: boolean) {
    return isShown;
  }

  vibrate() {
    getPhoneShell()?.vibrate?.(VIBRATION);
    return {};
  }

  showInactivityTimeoutCountdown(isShown: boolean) {
    return isShown;
  }

  showInactivityTimeoutDialog(isShown: boolean) {
    return isShown;
  }

  setPreferredLanguage(tag: string) {
    return tag;
  }

  updateBinaryModeSortStyle(style: OvraBinaryModeSortType) {
    return style;
  }

  /** 0 where the user sets up the span themselves. */
  searchDurationSelected(seconds: number) {
    return seconds;
  }

  setFirstRun(isFirstRun: boolean) {
    return isFirstRun;
  }

  setAcceptedEula(isAccepted: boolean) {
    return isAccepted;
  }

  setNewAppDialogDismiss(isDismissed: boolean) {
    return isDismissed;
  }

  setProcessedDefaultsFile(text: string) {
    return text;
  }

  setDefaultsRestoreFile(content: string) {
    return content;
  }

  removeDefaultsRestoreFile() {
    return {};
  }

  /** Loads a backup that was opened with the application. Whoever opened it is not told of a failure. */
  loadRestoreFileUri(address: unknown) {
    if (typeof address !== 'string' || !address) return '';
    readRestoreFile(address).then(
      (text) => ApplicationActions.setRestoreFile.defer(text, address),
      (reason) => logger.warn('A backup could not be read.', reason),
    );
    return address;
  }

  /** Offers a backup to be restored. The address says where it came from, if it came from one. */
  setRestoreFile(text: string, address = '') {
    return { text, address };
  }

  /** Puts back the backup that was waiting, or being loaded, before all data was reset. */
  reopenRestoreFile(text: string, address: string) {
    return { text, address };
  }

  removeRestoreFile() {
    return {};
  }

  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Hands a whole backup to every store that is kept; each takes its own part. */
  applyRestoreData(backup: StoredDocument) {
    return backup;
  }

  /** The whole application gives way, until the page is loaded anew. */
  beginReset() {
    return {};
  }

  /** Returns every store to its initial state. */
  resetAllData() {
    credentials.removeAll(); // first, since the stores write what is left of their documents at once
    AudioPlaybackController.stop();
    return {};
  }
}

const ApplicationActions = appFlux.createActions(ApplicationActionSet, 'ApplicationActions');
export default ApplicationActions;

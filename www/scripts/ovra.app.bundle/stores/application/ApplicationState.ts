import { PageTypes } from '../../libs/PageTypes';
import type { MessageDialogData } from '../../types/MessageDialog';
import { type OvraBinaryModeSortType, OvraBinaryModeSortTypes } from '../../types/OvraBinaryModeSortTypes';
import type { Snackbar } from '../../types/Snackbar';
import type { StoredDocument } from '../../types/StoredDocument';
import type { QueuedNotification } from './messages';
import type { PageState } from './pages';

/** What is still known after a restart. */
export type KeptState = {
  acceptedEula: boolean;
  newAppDialogDismissed: boolean;
  /** The whole text of the built-in defaults that were looked at last, so that they are not applied twice. */
  processedDefaultsFile: string;
};

export type ApplicationState = PageState &
  KeptState & {
    paused: boolean;
    /** Empty until a connection is reset for the first time. */
    connectionType: string;
    isOffline: boolean;
    isLandscape: boolean;
    /** While a picture is being shared, the phone's own dialog pauses the application; that doesn't count. */
    isSharing: boolean;
    /** Whether nothing was kept from an earlier run. */
    isFirstRun: boolean;
    /** While all data is being reset, nothing starts up and nothing is asked. */
    isResetting: boolean;

    /** The first one is shown, the others wait. So it is with the notifications. */
    snackbars: readonly Snackbar[];
    hasDisplayedTourMaxPanelsMessage: boolean;
    inAppNotifications: readonly QueuedNotification[];
    messageDialogData: MessageDialogData | null;

    showNavigationDrawer: boolean;
    /** Whether each item is open, by its id. */
    navigationDrawerItems: Readonly<Record<string, boolean>>;
    isContextMenuShown: boolean;
    /** Hides the action menu of the live page. */
    actionMenuOverride: boolean;
    isInactivityCountdownShown: boolean;
    isInactivityDialogShown: boolean;

    /** The text of a backup that the user may restore, and the address it came from. */
    restoreFile: string;
    restoreFileUri: string;
    /** Built-in defaults that the user may apply. */
    defaultsRestoreFile: string;

    /** How long the last quick search was, in seconds; 0 before the first, and after one that the user has set up. */
    searchDuration: number;
    binaryModeSortStyle: OvraBinaryModeSortType;
  };

export const initialState: ApplicationState = {
  // The page must not depend on stored data: without local storage none is ever loaded.
  currentPage: PageTypes.splashScreen,
  pageHistory: [],
  acceptedEula: false,
  newAppDialogDismissed: false,
  processedDefaultsFile: '',
  paused: false,
  connectionType: '',
  isOffline: false,
  isLandscape: false,
  isSharing: false,
  isFirstRun: true, // also after all data was reset: then the built-in defaults apply again
  isResetting: false,
  snackbars: [],
  hasDisplayedTourMaxPanelsMessage: false,
  inAppNotifications: [],
  messageDialogData: null,
  showNavigationDrawer: false,
  navigationDrawerItems: {},
  isContextMenuShown: false,
  actionMenuOverride: false,
  isInactivityCountdownShown: false,
  isInactivityDialogShown: false,
  restoreFile: '',
  restoreFileUri: '',
  defaultsRestoreFile: '',
  searchDuration: 0,
  binaryModeSortStyle: OvraBinaryModeSortTypes.alphabetical,
};

/** Reads back what an earlier run has kept. */
export function readKeptState(document: StoredDocument): KeptState {
  const { acceptedEula, newAppDialogDismissed, processedDefaultsFile } = document;
  return {
    acceptedEula: acceptedEula === true,
    newAppDialogDismissed: newAppDialogDismissed === true,
    processedDefaultsFile: typeof processedDefaultsFile === 'string' ? processedDefaultsFile : '',
  };
}

/*
 * Holds the state of the application's shell: the page shown and the way back, the messages above
 * it, files waiting to be restored, and the condition of the device. Actions reach the handlers
 * through the bindings made in the constructor, and a handler either stores a change with setState
 * or calls preventChange when there is nothing to store. Changes of page run through #goTo, which
 * settles page, history, dialog and drawer together, while shortening the way back runs through
 * #keepInHistory. The static methods are the reading side, and also decide what goes into storage
 * and into a backup.
 */
import { pick } from 'es-toolkit';
import ApplicationActions, { type ConnectionReset } from '../actions/ApplicationActions';
import PanelActions, { type AppliedView } from '../actions/PanelActions';
import SearchActions, { isNewSearch, type SearchRequest } from '../actions/SearchActions';
import { appFlux } from '../libs/appFlux';
import { type PageType, PageTypes } from '../libs/PageTypes';
import type { InAppNotification } from '../types/InAppNotification';
import type { MessageDialogData } from '../types/MessageDialog';
import type { OvraBinaryModeSortType } from '../types/OvraBinaryModeSortTypes';
import type { Snackbar, SnackbarData } from '../types/Snackbar';
import { documentIn, type StoredDocument, textIn } from '../types/StoredDocument';
import {
  type ApplicationState,
  initialState,
  type KeptState,
  readKeptState,
} from './application/ApplicationState';
import {
  addNotification,
  addSnackbar,
  createSnackbar,
  createTourReducedSnackbar,
  createViewReducedSnackbar,
  type QueuedNotification,
  removeById,
} from './application/messages';
import { addToHistory, leaveSearch, resolvePage, showsSearch } from './application/pages';
import { PersistedStoreModel } from './PersistedStoreModel';
import TourStore from './TourStore';

/** The shell around every page: where the user is, what is shown above the page, and how the device is doing. */
class ApplicationStoreModel extends PersistedStoreModel<ApplicationState> {
  constructor() {
    super(initialState, ApplicationStoreModel.storageKey, ApplicationActions.loadStorageData);
    // The keys are names of methods of this class, so a handler that is renamed must be renamed
    // here too.
    this.bindListeners({
      onChangePage: ApplicationActions.changePage,
      onRemovePageFromHistory: ApplicationActions.removePageFromHistory,
      onResetBackButtonQueue: ApplicationActions.resetBackButtonQueue,
      onSetRunState: ApplicationActions.setRunState,
      onResetConnection: ApplicationActions.resetConnection,
      onGetSearch: SearchActions.getSearch,
      onClearSearch: SearchActions.clearSearch,
      onSetAcceptedEula: ApplicationActions.setAcceptedEula,

      onSetSnackbar: ApplicationActions.setSnackbar,
      onDeleteSnackbar: ApplicationActions.deleteSnackbar,
      onSetView: PanelActions.setView,
      onSetClientView: PanelActions.setClientView,
      onSetInAppNotification: ApplicationActions.setInAppNotification,
      onDeleteInAppNotification: ApplicationActions.deleteInAppNotification,
      onShowMessageDialog: ApplicationActions.showMessageDialog,
      onHideMessageDialog: ApplicationActions.hideMessageDialog,

      onLoadRestoreFileUri: ApplicationActions.loadRestoreFileUri,
      onSetRestoreFile: ApplicationActions.setRestoreFile,
      onReopenRestoreFile: ApplicationActions.reopenRestoreFile,
      onRemoveRestoreFile: ApplicationActions.removeRestoreFile,
      onSetDefaultsRestoreFile: ApplicationActions.setDefaultsRestoreFile,
      onRemoveDefaultsRestoreFile: ApplicationActions.removeDefaultsRestoreFile,
      onSetProcessedDefaultsFile: ApplicationActions.setProcessedDefaultsFile,

      onShowNavigationDrawer: ApplicationActions.showNavigationDrawer,
      onSetNavigationDrawerItemExpand: ApplicationActions.setNavigationDrawerItemExpand,
      onSetContextMenuDisplay: ApplicationActions.setContextMenuDisplay,
      onShowInactivityTimeoutCountdown: ApplicationActions.showInactivityTimeoutCountdown,
      onShowInactivityTimeoutDialog: ApplicationActions.showInactivityTimeoutDialog,
      onSetOfflineState: ApplicationActions.setOfflineState,
      onSetIsLandscape: ApplicationActions.setIsLandscape,
      onSetSharingState: ApplicationActions.setSharingState,
      onSetFirstRun: ApplicationActions.setFirstRun,
      onBeginReset: ApplicationActions.beginReset,
      onSetNewAppDialogDismiss: ApplicationActions.setNewAppDialogDismiss,
      onSearchDurationSelected: ApplicationActions.searchDurationSelected,
      onUpdateBinaryModeSortStyle: ApplicationActions.updateBinaryModeSortStyle,
    });
  }

  /**
   * The page asked for is not necessarily the one shown: resolvePage decides, with the answer to
   * the agreement at hand.
   */
  onChangePage(page: PageType) {
    this.#goTo(page);
  }

  /**
   * Takes out every entry of that page, not just the last: [A, B, C, B] without B becomes [A, C].
   * The current page itself does not change.
   */
  onRemovePageFromHistory(removed: PageType) {
    this.#keepInHistory((page) => page !== removed);
  }

  /**
   * The way back leads to where it began: to the set-up of a search, say, for those who may not watch live. The menu has ended
   * the search itself.
   */
  onResetBackButtonQueue() {
    const { currentPage, pageHistory } = this.state;
    // The first entry that shows no search is where the user began. With [S, A, B, C], S being a
    // search and C the current page, [A, C] is left. If all entries show a search, this is
    // undefined and only the current page stays.
    const first = pageHistory.find((page) => !showsSearch(page));
    this.#keepInHistory((page) => page === first || page === currentPage);
  }

  onSetRunState(paused: boolean) {
    // A repeated report of the same state must not run leaveSearch again.
    if (paused === this.state.paused) return this.preventChange();
    // Only pausing leaves the search. On resuming, the spread of false adds nothing.
    this.setState({ paused, ...(paused && leaveSearch(this.state)) });
  }

  /**
   * Without a connection type there is nothing to store and the search goes on. With one, the
   * search is left even if the type is the same as before.
   */
  onResetConnection({ connectionType }: ConnectionReset) {
    if (!connectionType) return this.preventChange();
    this.setState({ connectionType, ...leaveSearch(this.state) });
  }

  /** A new one ends the one before. */
  onGetSearch(request: SearchRequest) {
    if (!isNewSearch(request)) return this.preventChange();
    // Calls the handler itself instead of the action, so that the clearing belongs to the change
    // already under way.
    this.onClearSearch();
  }

  /** The page that is shown stays: the next search may begin there. */
  onClearSearch() {
    // With [A, S, T], both S and T showing a search and T being the current page, [A, T] is left.
    this.#keepInHistory((page) => page === this.state.currentPage || !showsSearch(page));
  }

  onSetAcceptedEula(acceptedEula: boolean) {
    // The answer travels with the page change, because resolvePage must judge by the new answer
    // and the state still holds the old one.
    this.#goTo(PageTypes.start, { acceptedEula });
  }

  onLoadStorageData(document: StoredDocument) {
    const kept = readKeptState(document);
    // During the splash screen, loading is what lets the application move on, and the stored
    // answer to the agreement helps decide where to. Later loads merge the values and leave the
    // user on the page.
    if (this.state.currentPage === PageTypes.splashScreen) this.#goTo(PageTypes.start, kept);
    else this.setState(kept); // what another window has changed
  }

  /** Whoever applies the built-in defaults adds which ones, so that they are not offered again. */
  override onApplyRestoreData(backup: StoredDocument) {
    // Only this one text is taken from the backup. An accepted agreement in it is passed over, and
    // a backup without the text changes nothing.
    const processedDefaultsFile = textIn(
      documentIn(backup, ApplicationStore.storageKey),
      'processedDefaultsFile',
    );
    if (!processedDefaultsFile) return this.preventChange();
    this.setState({ processedDefaultsFile });
  }

  /** How the device is doing is none of the user's data, and the device would not say it again. */
  override onResetAllData() {
    // Must be read before the base class resets the state, or the initial values would be picked
    // instead.
    const lasting = pick(this.state, ['paused', 'isOffline', 'isLandscape', 'isResetting']);
    super.onResetAllData();
    // The reset takes back the agreement as well, so the page is resolved as for a user who has
    // not accepted it.
    this.setState({ ...lasting, currentPage: resolvePage(PageTypes.start, false) });
  }

  onSetSnackbar(data: SnackbarData) {
    this.#addSnackbar(createSnackbar(data));
  }

  onDeleteSnackbar(id: string) {
    // Removes by id, so a message can go while it is still waiting behind another one.
    this.setState({ snackbars: removeById(this.state.snackbars, id) });
  }

  /**
   * Speaks up only if the view had to be reduced. Outside a tour the message comes with each such
   * view; within a tour it comes once, as long as the flag stays set.
   */
  onSetView({ id, isReduced }: AppliedView) {
    if (!isReduced) return this.preventChange();
    if (!TourStore.getActiveTourId(id)) return this.#addSnackbar(createViewReducedSnackbar());
    // A tour goes round and round: once is enough.
    if (this.state.hasDisplayedTourMaxPanelsMessage) return this.preventChange();
    // Message and flag go into the same change, so the flag is never set without the message
    // having been queued.
    this.#addSnackbar(createTourReducedSnackbar(), { hasDisplayedTourMaxPanelsMessage: true });
  }

  onSetClientView(view: AppliedView) {
    // Shares the flag with onSetView, so a tour message shown for one kind of view also silences
    // the other.
    this.onSetView(view);
  }

  onSetInAppNotification(notification: InAppNotification) {
    this.setState({ inAppNotifications: addNotification(this.state.inAppNotifications, notification) });
  }

  onDeleteInAppNotification(id: string) {
    this.setState({ inAppNotifications: removeById(this.state.inAppNotifications, id) });
  }

  /**
   * There is one place for a dialog and no queue: a new one replaces the one that is open. Whether
   * it survives a change of page is decided in #goTo by its outlivesPage.
   */
  onShowMessageDialog(messageDialogData: MessageDialogData) {
    this.setState({ messageDialogData });
  }

  onHideMessageDialog() {
    this.setState({ messageDialogData: null });
  }

  /** A backup opened now takes the place of one that is still waiting. */
  onLoadRestoreFileUri(restoreFileUri: string) {
    // The address comes first and the text follows through onSetRestoreFile. The old text is
    // emptied here so that it never stands beside the new address.
    this.setState({ restoreFileUri, restoreFile: '' });
  }

  /**
   * While address b is waiting, a text loaded from a is dropped and one from b is stored. An empty
   * address skips the comparison, so a text without an origin is accepted at any time.
   */
  onSetRestoreFile({ text, address }: { text: string; address: string }) {
    // Loaded too late: the user has dismissed it, or opened another one, in the meantime.
    if (address && address !== this.state.restoreFileUri) return this.preventChange();
    this.setState({ restoreFile: text, restoreFileUri: address });
  }

  /**
   * Unlike onSetRestoreFile, this does not compare addresses: the file is offered whatever was
   * waiting before.
   */
  onReopenRestoreFile({ text, address }: { text: string; address: string }) {
    this.setState({ restoreFile: text, restoreFileUri: address });
  }

  onRemoveRestoreFile() {
    // The address has to go as well: a text that is still loading then no longer matches and is
    // refused by onSetRestoreFile.
    this.setState({ restoreFile: '', restoreFileUri: '' });
  }

  onRemoveDefaultsRestoreFile() {
    // From now on toStorageData writes the real processedDefaultsFile again instead of an empty
    // one.
    this.setState({ defaultsRestoreFile: '' });
  }

  onSetNavigationDrawerItemExpand({ id, expand }: { id: string; expand: boolean }) {
    const items = this.state.navigationDrawerItems;
    // An item without an entry is undefined, which differs from false, so even a first collapse is
    // recorded.
    if (items[id] === expand) return this.preventChange();
    // Copies the record instead of writing into it, so whoever holds the earlier state does not
    // see it change.
    this.setState({ navigationDrawerItems: { ...items, [id]: expand } });
  }

  onSetDefaultsRestoreFile(defaultsRestoreFile: string) {
    // As long as this text is set, isConfigurationOffered is true and toStorageData holds back the
    // mark of processed defaults.
    this.setState({ defaultsRestoreFile });
  }

  onSetProcessedDefaultsFile(processedDefaultsFile: string) {
    this.setState({ processedDefaultsFile });
  }

  onShowNavigationDrawer(showNavigationDrawer: boolean) {
    // A change of page closes the drawer without this action, in #goTo.
    this.setState({ showNavigationDrawer });
  }

  onSetContextMenuDisplay(isContextMenuShown: boolean) {
    this.setState({ isContextMenuShown });
  }

  onShowInactivityTimeoutCountdown(isInactivityCountdownShown: boolean) {
    this.setState({ isInactivityCountdownShown });
  }

  onShowInactivityTimeoutDialog(isInactivityDialogShown: boolean) {
    this.setState({ isInactivityDialogShown });
  }

  onSetOfflineState(isOffline: boolean) {
    this.setState({ isOffline });
  }

  onSetIsLandscape(isLandscape: boolean) {
    this.setState({ isLandscape });
  }

  onSetSharingState(isSharing: boolean) {
    this.setState({ isSharing });
  }

  onSetFirstRun(isFirstRun: boolean) {
    this.setState({ isFirstRun });
  }

  onBeginReset() {
    // The mark is among the values that onResetAllData carries over, so the reset it announces
    // does not wipe it.
    this.setState({ isResetting: true });
  }

  onSetNewAppDialogDismiss(newAppDialogDismissed: boolean) {
    this.setState({ newAppDialogDismissed });
  }

  onSearchDurationSelected(searchDuration: number) {
    this.setState({ searchDuration });
  }

  onUpdateBinaryModeSortStyle(binaryModeSortStyle: OvraBinaryModeSortType) {
    this.setState({ binaryModeSortStyle });
  }

  /** Changes the page, together with what the same action makes known. */
  #goTo(asked: PageType, kept: Partial<KeptState> = {}) {
    // What comes with the action lies over the state, so an acceptedEula of true counts here
    // before it has been stored.
    const { acceptedEula, currentPage, pageHistory, messageDialogData } = { ...this.state, ...kept };
    const page = resolvePage(asked, acceptedEula);
    // Already there: the history gets no second entry, and dialog and drawer stay as they are.
    // Only the values that came along are stored.
    if (page === currentPage) return this.setState(kept);
    // One change for all of it, so that nobody sees the new page with the old history or with a
    // dialog that belonged to the page before.
    this.setState({
      ...kept,
      currentPage: page,
      pageHistory: addToHistory(pageHistory, page),
      messageDialogData: messageDialogData?.outlivesPage ? messageDialogData : null,
      showNavigationDrawer: false,
    });
  }

  #keepInHistory(isKept: (page: PageType) => boolean) {
    const pageHistory = this.state.pageHistory.filter(isKept);
    // Filtering can only remove, so an equal length proves that nothing has changed.
    if (pageHistory.length === this.state.pageHistory.length) return this.preventChange();
    this.setState({ pageHistory });
  }

  /**
   * Further values go into the same change as the message, as the flag for tours does.
   */
  #addSnackbar(snackbar: Snackbar, others: Partial<ApplicationState> = {}) {
    this.setState({ snackbars: addSnackbar(this.state.snackbars, snackbar), ...others });
  }

  /** Under this name the store's document is kept, and stands in a backup. */
  static readonly storageKey = 'application';

  /**
   * While defaults are on offer, a processedDefaultsFile of "d" is written as empty text; once
   * defaultsRestoreFile is emptied, "d" is written. The state itself keeps "d" throughout.
   */
  static toStorageData(): KeptState {
    const { acceptedEula, newAppDialogDismissed, processedDefaultsFile, defaultsRestoreFile } =
      ApplicationStore.getState();
    return {
      acceptedEula,
      newAppDialogDismissed,
      // Whoever ends the application instead of answering is asked again at the next start.
      processedDefaultsFile: defaultsRestoreFile ? '' : processedDefaultsFile,
    };
  }

  /** A restored backup must not skip the agreement. */
  static toExportData(): object {
    return {};
  }

  static getCurrentPageInfo(): { pageId: PageType } {
    return { pageId: ApplicationStore.getState().currentPage };
  }

  /** Nothing when there is no way back. */
  static getPreviousPage(): PageType | undefined {
    // The last entry counts as the current page, so the one before it is wanted: B in [A, B, C]. A
    // single entry gives undefined.
    return ApplicationStore.getState().pageHistory.at(-2);
  }

  /**
   * Like the other getters, this reads the state at the moment of the call. A result that is kept
   * does not follow later changes.
   */
  static isAppPaused(): boolean {
    return ApplicationStore.getState().paused;
  }

  static isAppOffline(): boolean {
    return ApplicationStore.getState().isOffline;
  }

  static isLandscape(): boolean {
    return ApplicationStore.getState().isLandscape;
  }

  static isSharing(): boolean {
    return ApplicationStore.getState().isSharing;
  }

  static isFirstRun(): boolean {
    return ApplicationStore.getState().isFirstRun;
  }

  static isResetting(): boolean {
    return ApplicationStore.getState().isResetting;
  }

  static isEulaAccepted(): boolean {
    return ApplicationStore.getState().acceptedEula;
  }

  static isNewAppDialogDismissed(): boolean {
    return ApplicationStore.getState().newAppDialogDismissed;
  }

  static getNavigationDrawerState(): boolean {
    return ApplicationStore.getState().showNavigationDrawer;
  }

  static getContextMenuDisplay(): boolean {
    return ApplicationStore.getState().isContextMenuShown;
  }

  static getActionMenuOverride(): boolean {
    return ApplicationStore.getState().actionMenuOverride;
  }

  static getInactivityCountdownState(): boolean {
    return ApplicationStore.getState().isInactivityCountdownShown;
  }

  static getInactivityDialogState(): boolean {
    return ApplicationStore.getState().isInactivityDialogShown;
  }

  /**
   * Gives undefined if nothing has been recorded for the item, which leaves the choice of a
   * default to the caller.
   */
  static getNavigationDrawerItemExpand(id: string): boolean | undefined {
    return ApplicationStore.getState().navigationDrawerItems[id];
  }

  static getMessageDialogData(): MessageDialogData | null {
    return ApplicationStore.getState().messageDialogData;
  }

  /**
   * The first in the list is the active one. Once onDeleteSnackbar has removed it, the next moves
   * up; an empty list gives undefined.
   */
  static getActiveSnackbar(): Snackbar | undefined {
    return ApplicationStore.getState().snackbars[0];
  }

  /**
   * Works as for snackbars: removing the first notification makes the next one active.
   */
  static getActiveInAppNotification(): QueuedNotification | undefined {
    return ApplicationStore.getState().inAppNotifications[0];
  }

  /**
   * Empty while only the address is known and the text is still being loaded.
   */
  static getRestoreFile(): string {
    return ApplicationStore.getState().restoreFile;
  }

  static getRestoreFileUri(): string {
    return ApplicationStore.getState().restoreFileUri;
  }

  static getDefaultsRestoreFile(): string {
    return ApplicationStore.getState().defaultsRestoreFile;
  }

  /**
   * The value in memory, which can differ from the stored one while defaults are on offer.
   */
  static getProcessedDefaultsFile(): string {
    return ApplicationStore.getState().processedDefaultsFile;
  }

  /** Whether the user is being asked about a backup or the built-in defaults. Lesser questions wait for the answer. */
  static isConfigurationOffered(): boolean {
    // Asks for the texts and not for the address: a backup that is still loading does not count as
    // offered yet.
    return ApplicationStore.getRestoreFile() !== '' || ApplicationStore.getDefaultsRestoreFile() !== '';
  }

  static getSearchDuration(): number {
    return ApplicationStore.getState().searchDuration;
  }

  static getBinaryModeSortStyle(): OvraBinaryModeSortType {
    return ApplicationStore.getState().binaryModeSortStyle;
  }
}

/**
 * The static methods read this constant, so they work only after this line has run. The
 * constructor must take the storage key from the class instead, since the constant has no value
 * until createStore returns.
 */
const ApplicationStore = appFlux.createStore(ApplicationStoreModel, 'ApplicationStore');
export default ApplicationStore;

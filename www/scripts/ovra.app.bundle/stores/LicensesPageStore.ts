/*
 * Holds the licence that is being shown, its text, and how far the request for that text has come.
 * Choosing another licence starts over with no text and a pending request. The text and the later
 * status then arrive through two separate actions, so a listener may see one before the other. The
 * store loads nothing itself.
 */
import ApplicationActions from '../actions/ApplicationActions';
import LicensesPageActions from '../actions/LicensesPageActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import type { LicenseItem } from '../libs/LicenseItem';
import { type RequestStatusType, RequestStatusTypes } from '../libs/RequestStatusTypes';

type State = {
  targetLicense: LicenseItem | undefined;
  /** Missing until it has been read. */
  targetLicenseContent: string | undefined;
  targetLicenseContentRequestStatus: RequestStatusType;
};

/** Which licence is shown, and its text. */
class LicensesPageStoreModel extends StoreModel<State> {
  constructor() {
    super({
      targetLicense: undefined,
      targetLicenseContent: undefined,
      targetLicenseContentRequestStatus: RequestStatusTypes.notRequested,
    });
    this.bindListeners({
      onSetTargetLicense: LicensesPageActions.setTargetLicense,
      onSetTargetLicenseContent: LicensesPageActions.setTargetLicenseContent,
      onSetTargetLicenseRequestStatus: LicensesPageActions.setTargetLicenseRequestStatus,
      recycle: ApplicationActions.resetAllData,
    });
  }

  /** What is known of the same licence stays until it has been read again. */
  onSetTargetLicense(targetLicense: LicenseItem) {
    // Compared by reference, so an equal copy of the licence counts as another one and clears the
    // text.
    if (targetLicense === this.state.targetLicense) return this.preventChange();
    // The three fields change together, so that the text of the former licence does not show under
    // the new one.
    this.setState({
      targetLicense,
      targetLicenseContent: undefined,
      targetLicenseContentRequestStatus: RequestStatusTypes.pending,
    });
  }

  onSetTargetLicenseContent(targetLicenseContent: string) {
    this.setState({ targetLicenseContent });
  }

  /**
   * Touches the status alone: a text that is already there stays.
   */
  onSetTargetLicenseRequestStatus(targetLicenseContentRequestStatus: RequestStatusType) {
    this.setState({ targetLicenseContentRequestStatus });
  }

  static getTargetLicense(): LicenseItem | undefined {
    return LicensesPageStore.getState().targetLicense;
  }

  static getTargetLicenseContent(): string | undefined {
    return LicensesPageStore.getState().targetLicenseContent;
  }

  static getTargetLicenseContentRequestStatus(): RequestStatusType {
    return LicensesPageStore.getState().targetLicenseContentRequestStatus;
  }
}

const LicensesPageStore = appFlux.createStore(LicensesPageStoreModel, 'LicensesPageStore');
export default LicensesPageStore;

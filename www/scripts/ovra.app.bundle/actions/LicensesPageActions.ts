import { appFlux } from '../libs/appFlux';
import type { LicenseItem } from '../libs/LicenseItem';
import { type RequestStatusType, RequestStatusTypes } from '../libs/RequestStatusTypes';

/** Only the newest one reports: another licence may have been chosen while a text was on its way. */
let newestRead: object | undefined;

class LicensesPageActionSet {
  /** Chooses the licence that is shown, and reads its text. The two actions below bring what comes of it. */
  setTargetLicense(license: LicenseItem) {
    const read = {};
    newestRead = read;
    const report = (status: RequestStatusType, text?: string) => {
      if (read !== newestRead) return;
      // At once, or the next choice might come in between. No dispatch is running when a promise settles.
      LicensesPageActions.setTargetLicenseRequestStatus(status);
      if (text !== undefined) LicensesPageActions.setTargetLicenseContent(text);
    };
    import('../libs/device/readWebFile') // no start needs it
      .then(({ readWebFile }) => readWebFile(license.path))
      .then(
        (text) => report(RequestStatusTypes.succeeded, text),
        () => report(RequestStatusTypes.failed),
      );
    return license;
  }

  setTargetLicenseRequestStatus(status: RequestStatusType) {
    return status;
  }

  setTargetLicenseContent(text: string) {
    return text;
  }
}

const LicensesPageActions = appFlux.createActions(LicensesPageActionSet, 'LicensesPageActions');
export default LicensesPageActions;

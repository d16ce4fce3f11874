import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import type { StoredDocument } from '../types/StoredDocument';

/** A view as it was put on a panel group. */
export type AppliedView = {
  /** The panel group. */
  id: string;
  /** Whether panels were left out, since the device cannot show as many. */
  isReduced: boolean;
};

export type PanelLayout = {
  /** The panel group. */
  id: string;
  layout: KZWEB2.Layout;
};

/** What can happen to a group of video panels. */
class PanelActionSet {
  loadStorageData(document: StoredDocument) {
    return document;
  }

  /** Shows a recorder's view. */
  setView(view: AppliedView) {
    return view;
  }

  /** Shows a view that is kept on this device. */
  setClientView(view: AppliedView) {
    return view;
  }

  /** Arranges the panels of a group in another way. */
  setLayout(change: PanelLayout) {
    return change;
  }

  /** Shows or hides the bar of what belongs to the cameras, which lies over the live scroll view. */
  setShowAssociationBar(isShown: boolean) {
    return isShown;
  }
}

const PanelActions = appFlux.createActions(PanelActionSet, 'PanelActions');
export default PanelActions;

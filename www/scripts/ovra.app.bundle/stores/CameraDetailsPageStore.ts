/*
 * Remembers the key of the camera that the detail pages show, from the action that chooses it
 * until another is chosen or all data is reset.
 */
import ApplicationActions from '../actions/ApplicationActions';
import CameraDetailsPageActions from '../actions/CameraDetailsPageActions';
import { appFlux, StoreModel } from '../libs/appFlux';

type State = { targetCameraKey: string };

/** Which camera the pages about one camera are about. */
class CameraDetailsPageStoreModel extends StoreModel<State> {
  constructor() {
    super({ targetCameraKey: '' });
    this.bindListeners({
      onSetTargetCameraKey: CameraDetailsPageActions.setTargetCameraKey,
      recycle: ApplicationActions.resetAllData,
    });
  }

  /**
   * Only the key is kept, not the camera, so a reader has to look the camera up and may find none
   * for it.
   */
  onSetTargetCameraKey(targetCameraKey: string) {
    this.setState({ targetCameraKey });
  }

  /** The empty text where none was chosen. */
  static getTargetCameraKey(): string {
    return CameraDetailsPageStore.getState().targetCameraKey;
  }
}

const CameraDetailsPageStore = appFlux.createStore(CameraDetailsPageStoreModel, 'CameraDetailsPageStore');
export default CameraDetailsPageStore;

import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerPageActions from '../actions/ServerPageActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { isServicePlaceholder } from '../types/ServicePlaceholder';
import { getServerKey, getServiceKey } from '../types/StoreUtils';
import ServerStore from './ServerStore';
import ServiceStore from './ServiceStore';

type State = { targetServer: KZWEB2.Server | null };

/** What the pages about one recorder, or one web service, are about. */
class ServerPageStoreModel extends StoreModel<State> {
  constructor() {
    super({ targetServer: null });
    this.bindListeners({
      onSetTargetServer: ServerPageActions.setTargetServer,
      recycle: ApplicationActions.resetAllData,
    });
  }

  onSetTargetServer(targetServer: KZWEB2.Server) {
    this.setState({ targetServer });
  }

  /** Nothing where none was chosen, or where it is gone. The live object, which an edit may have replaced. */
  static getTargetServer(): KZWEB2.Server | null {
    const { targetServer } = ServerPageStore.getState();
    if (!targetServer) return null;
    if (!isServicePlaceholder(targetServer))
      return ServerStore.getServerByKey(getServerKey(targetServer)) ?? null;
    return ServiceStore.getService(getServiceKey(targetServer.service)) ? targetServer : null;
  }
}

const ServerPageStore = appFlux.createStore(ServerPageStoreModel, 'ServerPageStore');
export default ServerPageStore;

import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import AssociationActions from '../actions/AssociationActions';
import ServerActions, { type ServerLogin, type ServerSettings } from '../actions/ServerActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { type RequestStatusType, RequestStatusTypes } from '../libs/RequestStatusTypes';
import { getCameraKey, getServerKey, isOwnedBy, withoutOwners } from '../types/StoreUtils';
import AudioDeviceStore from './AudioDeviceStore';
import { whenDisconnected } from './owners';
import SecurityIntegrationsStore from './SecurityIntegrationsStore';
import ServerStore from './ServerStore';
import SoftTriggerStore from './SoftTriggerStore';

const { notRequested, pending, succeeded, failed } = RequestStatusTypes;
const { audioInput, softTrigger, securityIntegrations } = KZWEB2.associationType;

type State = {
  /** By camera key. */
  associations: Readonly<Record<string, KZWEB2.Association>>;
  /** How far the latest request for each association has come, by camera key. */
  request: Readonly<Record<string, RequestStatusType>>;
  tappedAssociationItem: KZWEB2.AssociationItem | null;
};

/** What a camera can be associated with, as far as the application shows it. */
export type AssociatedItem = KZWEB2.AudioDevice | KZWEB2.Trigger | KZWEB2.SecurityIntegrationsDeviceSensor;

/** One of them in the place that it has with a camera. */
export type PlacedItem = {
  instance: AssociatedItem;
  /** One of the values of `KZWEB2.associationType`. */
  type: number;
  /** Whether it only shows its state there, and can't be switched. */
  isStatusOnly: boolean;
};

/** What belongs with each camera that has been asked about. */
class AssociationStoreModel extends StoreModel<State> {
  constructor() {
    super({ associations: {}, request: {}, tappedAssociationItem: null });
    this.bindListeners({
      onRetrieveAssociation: AssociationActions.retrieveAssociation,
      onAssociationRetrieved: AssociationActions.associationRetrieved,
      onRetrieveAssociationError: AssociationActions.retrieveAssociationError,
      onSetTappedAssociationItem: AssociationActions.setTappedAssociationItem,
      onPerformLoginSuccess: ServerActions.performLoginSuccess,
      onUpdateServerSettings: ServerActions.updateServerSettings,
      recycle: ApplicationActions.resetAllData,
    });
    whenDisconnected(this, (ownerKeys) => this.#remove(ownerKeys));
  }

  onRetrieveAssociation(camera: KZWEB2.Camera) {
    if (AssociationStore.getRequestState(camera) === succeeded) return this.preventChange();
    this.#setRequest(camera, pending);
  }

  onAssociationRetrieved(association: KZWEB2.Association) {
    const { server, camera } = association;
    if (!camera) return this.preventChange();
    if (!ServerStore.isEnabled(server)) return this.#remove([getCameraKey(camera)]);
    this.setState({ associations: { ...this.state.associations, [getCameraKey(camera)]: association } });
    this.#setRequest(camera, succeeded);
  }

  /** What is known already stays. */
  onRetrieveAssociationError(camera: KZWEB2.Camera) {
    // A request that was lost in a dead spot may fail only after the next log-in.
    if (AssociationStore.getRequestState(camera) === notRequested) return this.preventChange();
    this.#setRequest(camera, failed);
  }

  onSetTappedAssociationItem(tappedAssociationItem: KZWEB2.AssociationItem | null) {
    this.setState({ tappedAssociationItem });
  }

  /** Whatever has failed, was dropped or has changed meanwhile may be asked for again. */
  onPerformLoginSuccess({ server }: ServerLogin) {
    this.setState({ request: withoutOwners(this.state.request, getServerKey(server)) });
  }

  onUpdateServerSettings({ server }: ServerSettings) {
    this.#remove([getServerKey(server)]);
  }

  #setRequest(camera: KZWEB2.Camera, status: RequestStatusType) {
    const { request } = this.state;
    const key = getCameraKey(camera);
    this.setState({ request: request[key] === status ? request : { ...request, [key]: status } });
  }

  /** @param ownerKeys those of web services, recorders or cameras */
  #remove(ownerKeys: readonly string[]) {
    this.setState({
      associations: withoutOwners(this.state.associations, ...ownerKeys),
      request: withoutOwners(this.state.request, ...ownerKeys),
    });
  }

  /** Those of a recorder's cameras. */
  static getAssociations(server: KZWEB2.Server): readonly KZWEB2.Association[] {
    return Object.entries(AssociationStore.getState().associations).flatMap(([key, association]) =>
      isOwnedBy(key, [getServerKey(server)]) ? association : [],
    );
  }

  static getAssociation(camera: KZWEB2.Camera): KZWEB2.Association | undefined {
    return AssociationStore.getState().associations[getCameraKey(camera)];
  }

  /** How far the request for a camera's association has come. */
  static getRequestState(camera: KZWEB2.Camera): RequestStatusType {
    return AssociationStore.getState().request[getCameraKey(camera)] ?? notRequested;
  }

  /** What an association refers to, in its order, as far as the recorder has listed it. */
  static getInstanceItems(association?: KZWEB2.Association): readonly AssociatedItem[] {
    return AssociationStore.getPlacedItems(association).map(({ instance }) => instance);
  }

  /** The same with what the association says about each. */
  static getPlacedItems(association?: KZWEB2.Association): readonly PlacedItem[] {
    if (!association) return [];
    const { server, items } = association;
    return items
      .toSorted((one, other) => one.position - other.position)
      .flatMap((item) =>
        findItems(server, item).map((instance) => ({
          instance,
          type: item.type,
          isStatusOnly: item.statusOnly,
        })),
      );
  }
}

const AssociationStore = appFlux.createStore(AssociationStoreModel, 'AssociationStore');
export default AssociationStore;

/** An association names no device, so it may mean any sensor of that id. */
function findItems(server: KZWEB2.Server, { type, id }: KZWEB2.AssociationItem): readonly AssociatedItem[] {
  switch (type) {
    case audioInput:
      return listOne(AudioDeviceStore.getAudioDevice(server, id));
    case softTrigger:
      return listOne(SoftTriggerStore.getTriggerById(server, id));
    case securityIntegrations:
      return SecurityIntegrationsStore.getSensorsById(server, id);
    default:
      return [];
  }
}

const listOne = <Item>(item: Item | undefined): readonly Item[] => (item === undefined ? [] : [item]);

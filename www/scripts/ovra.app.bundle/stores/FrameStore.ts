import type { Frame } from '@brinmoor/renderer';
import FrameActions, { type FrameRates, type ShownCamera, type ShownFrame } from '../actions/FrameActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import type { Camera } from '../types/Camera';
import PanelStore from './PanelStore';
import { findMoves } from './panel/groupChanges';

/** What a panel shows, or showed last. It changes with every frame, and is still the same record. */
export type FrameData = { slot: number; item: Camera; frame: Frame; time: Date };
type FrameRateData = { slot: number; readonly item: Camera; rendered: number; loaded: number };

type ByGroup<Data> = Readonly<Record<string, readonly Data[]>>;
type State = { frames: ByGroup<FrameData>; frameRates: ByGroup<FrameRateData> };

const isShown = (id: string, slot: number, { key }: Camera) =>
  PanelStore.getCameraForSlot(id, slot)?.camera.key === key;

const withRecord = <Data extends { slot: number }>(all: ByGroup<Data>, id: string, record: Data) => ({
  ...all,
  [id]: [...(all[id] ?? []).filter(({ slot }) => slot !== record.slot), record],
});

/**
 * The last frame of every panel. A record lives as long as the panel that made it, and goes with its camera to another
 * place, so that no picture ever bears the name of another camera.
 *
 * Sixteen panels bring hundreds of frames a second. Those who listen to the store only hear when a record comes or goes;
 * whoever wants every frame listens to one panel, with `listenToSlot`.
 */
class FrameStoreModel extends StoreModel<State> {
  constructor() {
    super({ frames: {}, frameRates: {} });
    this.bindListeners({
      onSetFrame: FrameActions.setFrame,
      onDeleteFrame: FrameActions.deleteFrame,
      onSetFrameRate: FrameActions.setFrameRate,
    });
    PanelStore.listen(() => this.#followPanels());
  }

  onSetFrame({ id, slot, item, frame, time }: ShownFrame) {
    // A player may still bring a frame while its panel is being drawn anew.
    if (!isShown(id, slot, item)) return this.preventChange();
    const known = FrameStore.getFrameInfoForSlot(id, slot);
    if (known?.item.key === item.key) {
      Object.assign(known, { item, frame, time }); // the camera may have another name by now
      this.preventChange();
    } else {
      this.setState({ frames: withRecord(this.state.frames, id, { slot, item, frame, time }) });
    }
    tellListeners(id, slot);
  }

  onDeleteFrame({ id, slot, item }: ShownCamera) {
    const isOther = (record: { slot: number; item: Camera }) =>
      record.slot !== slot || record.item.key !== item.key;
    const { frames, frameRates } = this.state;
    this.setState({
      frames: { ...frames, [id]: (frames[id] ?? []).filter(isOther) },
      frameRates: { ...frameRates, [id]: (frameRates[id] ?? []).filter(isOther) },
    });
    tellListeners(id, slot);
  }

  onSetFrameRate({ id, slot, item, rendered, loaded }: FrameRates) {
    if (!isShown(id, slot, item)) return this.preventChange();
    this.setState({ frameRates: withRecord(this.state.frameRates, id, { slot, item, rendered, loaded }) });
  }

  #followPanels() {
    const frames = follow(this.state.frames);
    const frameRates = follow(this.state.frameRates);
    this.setState({ frames, frameRates });
  }

  static getFrameForSlot(id: string, slot: number): Frame | undefined {
    return FrameStore.getFrameInfoForSlot(id, slot)?.frame;
  }

  static getFrameTimeForSlot(id: string, slot: number): Date | undefined {
    return FrameStore.getFrameInfoForSlot(id, slot)?.time;
  }

  static getFrameInfoForSlot(id: string, slot: number): FrameData | undefined {
    return FrameStore.getState().frames[id]?.find((record) => record.slot === slot);
  }

  static getRenderedFrameRateForSlot(id: string, slot: number): number | undefined {
    return FrameStore.getState().frameRates[id]?.find((record) => record.slot === slot)?.rendered;
  }

  /** Calls back for every frame of one panel, and when it goes, until the returned function is called. */
  static listenToSlot(id: string, slot: number, listener: () => void): () => void {
    const key = toKey(id, slot);
    listeners.set(key, [...(listeners.get(key) ?? []), listener]);
    return () => {
      const others = (listeners.get(key) ?? []).filter((other) => other !== listener);
      if (others.length > 0) listeners.set(key, others);
      else listeners.delete(key);
    };
  }
}

const toKey = (id: string, slot: number) => `${id}/${slot}`;

/** Those of one panel are replaced, never changed, so that one may leave while they are told. */
const listeners = new Map<string, readonly (() => void)[]>();

function tellListeners(id: string, slot: number): void {
  for (const listener of listeners.get(toKey(id, slot)) ?? []) listener();
}

/** The records at the places where their cameras are now; the very same ones when no camera has moved or gone. */
function follow<Data extends { slot: number; item: Camera }>(all: ByGroup<Data>): ByGroup<Data> {
  const changed = Object.entries(all).map(([id, records]): [string, readonly Data[]] => {
    if (records.every(({ slot, item }) => isShown(id, slot, item))) return [id, records];
    const places = records.map(({ slot, item }) => ({ slot, camera: item }));
    const moves = findMoves(places, PanelStore.getCameras(id));
    return [
      id,
      records.flatMap((record) => {
        const slot = moves.get(record.slot);
        return slot === undefined ? [] : { ...record, slot };
      }),
    ];
  });
  return changed.every(([id, records]) => records === all[id]) ? all : Object.fromEntries(changed);
}

const FrameStore = appFlux.createStore(FrameStoreModel, 'FrameStore');
export default FrameStore;

import type { LinkState, Repetition } from '@brinmoor/chain';
import type { ROI } from '@brinmoor/renderer';
import type * as KZWEB2 from '../../../api-v2';
import CameraActions, { type PtzMove } from '../../actions/CameraActions';
import PanelActions from '../../actions/PanelActions';
import { afterMoves, goToPreset } from '../../actions/ptzMoves';
import SearchActions from '../../actions/SearchActions';
import ServerActions, { type ServerLogin } from '../../actions/ServerActions';
import { isSearchOpen } from '../../actions/searchSessions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { Logger } from '../../libs/Logger';
import { toRoi } from '../../libs/video/PanelGroupUtils';
import PanelStore from '../../stores/PanelStore';
import { type Camera, recorderCameraOf, toCamera } from '../../types/Camera';
import { getWantedType, type LiveCamera } from '../../types/LiveCamera';
import { digitalPtzTypes, PTZControlDirections } from '../../types/PtzTypes';
import { getCameraKey, getServerKey } from '../../types/StoreUtils';
import { repeat } from '../repeat';

const logger = Logger.getLogger('DigitalPtzManager');

const { none, normal, dewarp } = digitalPtzTypes;

/** A panel that wants a view. What it shows so far may be its camera, or another view. */
type Panel = { id: string; shown: LiveCamera; source: KZWEB2.Camera; type: string };

/** A view that is yet to be made. Its recorder is asked for it until then, or until the panel wants something else. */
type Wish = {
  /** Names the camera, the kind, the search and the log-in. */
  text: string;
  /** Where it is to begin. */
  position: LiveCamera['digitalPtzRect'];
  /** The view whose stored position it begins with. */
  origin: LiveCamera['digitalPtzOrigin'];
  state: LinkState;
  repetition: Repetition;
};

type View = {
  camera: KZWEB2.Camera;
  /** The log-in that it was made in, and with which it ends. */
  login: number;
  session: string;
  /** How often its position was asked for, or set. Only the newest answer counts. */
  questions: number;
};

/**
 * Has the recorders make the digital-PTZ views that the panels want, of all groups, and delete those that no panel shows
 * any more. A view that has ended with its log-in is made again.
 */
export class DigitalPtzManager {
  /** By camera key. */
  readonly #views = new Map<string, View>();
  /** By panel. */
  readonly #wishes = new Map<string, Wish>();
  /** How often each recorder was logged in to, by its key. */
  readonly #logins = new Map<string, number>();
  #isDue = false;
  readonly #unsubscribes = [
    PanelStore.listen(() => this.#followSoon()),
    appFlux.listenTo(ServerActions.performLoginSuccess, ({ server }: ServerLogin) => {
      this.#logins.set(getServerKey(server), this.#getLogin(server) + 1);
      this.#followSoon();
    }),
    appFlux.listenTo(CameraActions.ptzMove, ({ camera, direction }: PtzMove) => {
      if (direction === PTZControlDirections.none) this.#followMove(camera);
    }),
    appFlux.listenTo(CameraActions.recallPtzPreset, ({ camera, preset }) => this.#followMove(camera, preset)),
    appFlux.listenTo(SearchActions.searchRetrieved, ({ digitalPtz }) => {
      for (const camera of digitalPtz.values()) this.#adopt(camera);
    }),
    listenToPage('pagehide', () => this.#deleteAll()), // `beforeunload` may be broken off
    listenToPage('pageshow', ({ persisted }) => persisted && this.#beginAnew()),
  ];

  constructor() {
    this.#followSoon();
  }

  cleanup(): void {
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    for (const { repetition } of this.#wishes.values()) repetition.stop();
  }

  /**
   * For a page that goes: where nobody logs in, no log-in ends with it. The views stay listed, so that none is made again
   * on the way out.
   */
  #deleteAll(): void {
    for (const { camera } of this.#views.values()) deleteView(camera);
  }

  /** For a page that the browser has kept, and shows once more. */
  #beginAnew(): void {
    this.#views.clear();
    this.#followSoon();
  }

  /** Takes over a view that a search has made for itself, so that its panel never shows anything else. */
  #adopt(view: Camera): void {
    const camera = recorderCameraOf(view);
    if (!camera) return;
    const { sessionId: session } = camera.server;
    this.#views.set(view.key, { camera, session, login: this.#getLogin(camera.server), questions: 0 });
  }

  /** Not at once: two panels that swap their cameras are empty for a moment. */
  #followSoon(): void {
    if (this.#isDue) return;
    this.#isDue = true;
    runLater(() => this.#follow());
  }

  #follow(): void {
    this.#isDue = false;
    const panels = getPanels();
    const waiting = panels.filter((panel) => !this.#isServed(panel));
    const places = new Set(waiting.map(placeOf));
    for (const [place, { repetition }] of this.#wishes) {
      if (places.has(place)) continue;
      repetition.stop();
      this.#wishes.delete(place);
    }
    for (const panel of waiting) this.#ask(panel);
    const shown = new Set(panels.map(({ source }) => getCameraKey(source)));
    for (const [key, view] of this.#views) {
      if (shown.has(key)) continue;
      this.#views.delete(key);
      const isLoggedIn = view.session === view.camera.sourceCamera.server.sessionId;
      if (isLoggedIn || isSearchOpen(view.session)) deleteView(view.camera);
    }
  }

  #isServed({ source, shown, type }: Panel): boolean {
    const view = this.#views.get(getCameraKey(source));
    if (!view || source.digitalPtzType !== type) return false;
    const { digitalPtzSearch: searchId } = shown;
    return searchId === undefined
      ? view.login === this.#getLogin(source.server)
      : view.session === `${searchId}`;
  }

  #ask(panel: Panel): void {
    const wish = this.#getWish(panel);
    if (wish.state !== 'notAsked') return;
    wish.state = 'asking';
    wish.repetition.follow();

    const { id, shown, source, type } = panel;
    const { slot, digitalPtzSearch: searchId, digitalPtzPreset: presetId } = shown;
    const { sourceCamera } = source;
    const { position, origin } = wish;
    const login = this.#getLogin(sourceCamera.server);
    const place = placeOf(panel);
    const refuse = (reason: string) => {
      logger.warn(`Could not create Digital PTZ: ${reason}`);
      if (this.#wishes.get(place) !== wish) return;
      wish.state = 'failed';
      wish.repetition.follow();
      PanelActions.refuseDigitalPtzForSlot({ id, slot });
    };
    const take = (
      { success, errorText }: KZWEB2.ResponseStatus,
      camera?: KZWEB2.Camera,
      rectangle?: KZWEB2.DigitalPtzRectangle,
    ) => {
      this.#follow(); // the panel may have changed its mind
      if (!success || !camera || !rectangle) return refuse(errorText);
      const view = { camera, login, session: camera.server.sessionId, questions: 0 };
      this.#views.set(getCameraKey(camera), view);
      if (this.#wishes.get(place) !== wish) return this.#followSoon();
      const isPlaced = type !== dewarp && position !== undefined && position.width > 0 && position.height > 0;
      PanelActions.createDigitalPtzForSlotComplete({
        id,
        slot,
        camera: toCamera(camera),
        search: searchId,
        rectangle: isPlaced ? position : toRoi(rectangle),
      });
      if (isPlaced) this.#setPosition(view, position);
      if (presetId !== undefined) goToPreset(camera, { id: presetId });
    };
    try {
      sourceCamera.createDigitalPtzCamera(
        (...answer) => runLater(() => take(...answer)),
        type,
        searchId,
        origin?.view,
        origin?.slot,
      );
    } catch (reason) {
      refuse(String(reason));
    }
  }

  /** Stays the very same one for as long as the panel wants the same. */
  #getWish(panel: Panel): Wish {
    const { shown, source, type } = panel;
    const { digitalPtzRect: position, digitalPtzOrigin: origin, digitalPtzSearch: searchId } = shown;
    const { server } = source.sourceCamera;
    const text = [getCameraKey(source.sourceCamera), type, searchId, this.#getLogin(server)].join(' ');
    const place = placeOf(panel);
    const known = this.#wishes.get(place);
    const isSame =
      known?.text === text &&
      known.position === position &&
      known.origin?.view === origin?.view &&
      known.origin?.slot === origin?.slot;
    if (isSame) return known;

    known?.repetition.stop();
    const askAgain = () => {
      wish.state = 'notAsked';
      this.#followSoon();
    };
    const repetition = repeat(server, () => wish.state, askAgain);
    const wish: Wish = { text, position, origin, state: 'notAsked', repetition };
    this.#wishes.set(place, wish);
    return wish;
  }

  #setPosition(view: View, { left, top, width, height }: ROI): void {
    try {
      view.camera.setDigitalPtzRectangle(this.#reportPosition(view), left, top, width, height);
    } catch (reason) {
      logger.warn(`Could not move Digital PTZ: ${reason}`);
    }
  }

  /** Finds out where a view has come to rest. Of a dewarped one, recorders tell nothing, so only a preset is known. */
  #followMove(camera: Camera, preset?: KZWEB2.PtzPreset): void {
    const { key } = camera;
    const view = this.#views.get(key);
    if (!view) return;
    if (view.camera.digitalPtzType === dewarp) {
      PanelActions.setDigitalPtzPosition.defer({ camera, presetId: preset?.id });
    } else {
      afterMoves(key, () => view.camera.getDigitalPtzRectangle(this.#reportPosition(view)));
    }
  }

  #reportPosition(view: View) {
    view.questions += 1;
    const question = view.questions;
    return (
      _status: KZWEB2.ResponseStatus,
      camera?: KZWEB2.Camera,
      rectangle?: KZWEB2.DigitalPtzRectangle,
    ) => {
      if (!camera || !rectangle || question !== view.questions) return;
      PanelActions.setDigitalPtzPosition.defer({ camera: toCamera(camera), rectangle: toRoi(rectangle) });
    };
  }

  #getLogin(server: KZWEB2.Server): number {
    return this.#logins.get(getServerKey(server)) ?? 0;
  }
}

const getPanels = (): Panel[] =>
  Object.entries(PanelStore.getState().groups).flatMap(([id, { cameras }]) =>
    cameras.flatMap((shown) => {
      const source = recorderCameraOf(shown.camera);
      const type = getWantedType(shown);
      return source && type !== none && type !== normal ? { id, shown, source, type } : [];
    }),
  );

const placeOf = ({ id, shown }: Panel) => `${id}/${shown.slot}`;

function listenToPage(
  event: 'pagehide' | 'pageshow',
  listener: (event: PageTransitionEvent) => void,
): () => void {
  window.addEventListener(event, listener);
  return () => window.removeEventListener(event, listener);
}

function deleteView(view: KZWEB2.Camera): void {
  try {
    view.deleteDigitalPtzCamera();
  } catch (reason) {
    logger.warn(`Could not delete Digital PTZ: ${reason}`);
  }
}

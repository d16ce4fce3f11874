import type { LinkState, Repetition } from '@brinmoor/chain';
import * as KZWEB2 from '../../../api-v2';
import { beginView } from '../../../api-v2/camera/beginView';
import { isRefusal } from '../../../api-v2/request/answers';
import PanelActions from '../../actions/PanelActions';
import SearchActions from '../../actions/SearchActions';
import ServerActions, { type ServerLogin } from '../../actions/ServerActions';
import { isSearchOpen } from '../../actions/searchSessions';
import { appFlux } from '../../libs/appFlux';
import { runLater } from '../../libs/flux/runLater';
import { Logger } from '../../libs/Logger';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import PanelStore from '../../stores/PanelStore';
import { type Camera, recorderCameraOf, toCamera } from '../../types/Camera';
import { getWantedView, type LiveCamera } from '../../types/LiveCamera';
import { digitalPtzTypes } from '../../types/PtzTypes';
import { getCameraKey, getServerKey } from '../../types/StoreUtils';
import { repeat } from '../repeat';

const logger = Logger.getLogger('DigitalPtzManager');

const { normal } = digitalPtzTypes;

/** A panel that wants a view. What it shows so far may be its camera, or another view. */
type Panel = { id: string; shown: LiveCamera; source: KZWEB2.Camera; wanted: KZWEB2.DigitalPtzView };

/** A view that is yet to be made. Its recorder is asked for it until then, or until the panel wants something else. */
type Wish = {
  view: KZWEB2.DigitalPtzView;
  /** Names the camera, the search and the log-in. */
  text: string;
  state: LinkState;
  repetition: Repetition;
};

type View = {
  camera: KZWEB2.Camera;
  /** The log-in in which the recorder is known to have it. */
  login: number;
  session: string;
  /** Whether it was made over a recorded search, with which it ends. */
  isSearched: boolean;
  /** Asks the recorder whether it still has it. */
  check?: Repetition;
};

/** In place of the log-in of a view that the recorder no longer has. */
const LOST = -1;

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
      this.#keepViews(server);
      this.#followSoon();
    }),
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
    for (const { check } of this.#views.values()) check?.stop();
    this.#views.clear(); // nobody asks about them any more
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
    this.#views.set(view.key, { camera, session, login: this.#getLogin(camera.server), isSearched: true });
  }

  /** Where nobody has to log in, the session may be the one from before. Its views go on, as far as the recorder still has them. */
  #keepViews(server: KZWEB2.Server): void {
    const login = this.#getLogin(server);
    for (const view of this.#views.values()) {
      const { sourceCamera } = view.camera;
      if (getServerKey(sourceCamera.server) !== getServerKey(server) || view.session !== server.sessionId)
        continue;
      view.login = login;
      this.#check(view);
    }
  }

  /** Only a refusal tells that a view is gone. What a weak network loses is asked again. */
  #check(view: View): void {
    const { login, camera } = view;
    let state: LinkState = 'notAsked';
    const ask = () => {
      state = 'asking';
      camera.ptzCanMove((status) => {
        const isMeant = view.login === login && this.#views.get(getCameraKey(camera)) === view;
        state = isMeant && !status.success && !isRefusal(status) ? 'failed' : 'known';
        check.follow();
        if (!isMeant || !isRefusal(status)) return;
        view.login = LOST;
        this.#followSoon();
      }, KZWEB2.ptzDirections.zoomIn);
      check.follow();
    };
    const check = repeat(camera.server, () => state, ask);
    view.check?.stop();
    view.check = check;
    ask();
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
    const hidden = new Set(PanelStore.getHiddenViews());
    const isAwaited = (view: View) =>
      waiting.some((panel) => this.#isFor(panel, view)) ||
      (hidden.has(view.camera.digitalPtzView) && this.#isLasting(view));
    for (const panel of waiting) {
      const made = [...this.#views.values()].find((view) => this.#isFor(panel, view));
      if (made) show(panel, made.camera);
      else this.#ask(panel);
    }
    const shown = new Set(panels.map(({ source }) => getCameraKey(source)));
    for (const [key, view] of this.#views) {
      if (shown.has(key) || isAwaited(view)) continue;
      this.#views.delete(key);
      const isLoggedIn = view.session === view.camera.sourceCamera.server.sessionId;
      if (isLoggedIn || isSearchOpen(view.session)) deleteView(view.camera);
    }
  }

  #isServed(panel: Panel): boolean {
    const view = this.#views.get(getCameraKey(panel.source));
    return view !== undefined && this.#isFor(panel, view);
  }

  /** Whether a view is what a panel wants. */
  #isFor({ shown, wanted }: Panel, view: View): boolean {
    const { digitalPtzSearch: searchId } = shown;
    const isCurrent = searchId === undefined ? this.#isLasting(view) : view.session === `${searchId}`;
    return isCurrent && view.camera.digitalPtzView === wanted;
  }

  #isLasting({ login, camera, isSearched }: View): boolean {
    return !isSearched && login === this.#getLogin(camera.server);
  }

  #ask(panel: Panel): void {
    const wish = this.#getWish(panel);
    if (wish.state !== 'notAsked') return;
    wish.state = 'asking';
    wish.repetition.follow();

    const { id, shown, source, wanted } = panel;
    const { slot, digitalPtzSearch: searchId } = shown;
    const { sourceCamera } = source;
    const login = this.#getLogin(sourceCamera.server);
    const place = placeOf(panel);
    const refuse = (reason: string) => {
      logger.warn(`Could not create Digital PTZ: ${reason}`);
      if (this.#wishes.get(place) !== wish) return;
      wish.state = 'failed';
      wish.repetition.follow();
      PanelActions.refuseDigitalPtzForSlot({ id, slot });
    };
    const take = ({ errorText }: KZWEB2.ResponseStatus, camera?: KZWEB2.Camera) => {
      this.#follow(); // the panel may have changed its mind
      if (!camera) return refuse(errorText);
      const { sessionId: session } = camera.server;
      this.#views.set(getCameraKey(camera), { camera, login, session, isSearched: searchId !== undefined });
      if (this.#wishes.get(place) !== wish) return this.#followSoon();
      show(panel, camera);
    };
    try {
      beginView(sourceCamera, wanted, (status, camera) => runLater(() => take(status, camera)), searchId);
    } catch (reason) {
      refuse(String(reason));
    }
  }

  /** Stays the very same one for as long as the panel wants the same. */
  #getWish(panel: Panel): Wish {
    const { shown, source, wanted: view } = panel;
    const { server } = source.sourceCamera;
    const text = [getCameraKey(source.sourceCamera), shown.digitalPtzSearch, this.#getLogin(server)].join(
      ' ',
    );
    const place = placeOf(panel);
    const known = this.#wishes.get(place);
    if (known?.view === view && known.text === text) return known;

    known?.repetition.stop();
    const askAgain = () => {
      wish.state = 'notAsked';
      this.#followSoon();
    };
    const repetition = repeat(server, () => wish.state, askAgain);
    const wish: Wish = { view, text, state: 'notAsked', repetition };
    this.#wishes.set(place, wish);
    return wish;
  }

  #getLogin(server: KZWEB2.Server): number {
    return this.#logins.get(getServerKey(server)) ?? 0;
  }
}

/** While a search is on its way, nothing can be made over it, and live video has no place there. */
const getPanels = (): Panel[] =>
  Object.entries(PanelStore.getState().groups).flatMap(([id, { cameras }]) =>
    cameras.flatMap((shown) => {
      const source = recorderCameraOf(shown.camera);
      const wanted = getWantedView(shown);
      const isAwaited = id === PanelGroupTypes.search && shown.digitalPtzSearch === undefined;
      return source && wanted && wanted.kind !== normal && !isAwaited ? { id, shown, source, wanted } : [];
    }),
  );

const show = ({ id, shown: { slot, digitalPtzSearch: search } }: Panel, view: KZWEB2.Camera) =>
  PanelActions.createDigitalPtzForSlotComplete({ id, slot, camera: toCamera(view), search });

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

import { type LinkState, Repetition } from '@brinmoor/chain';
import { beginView } from '../../api-v2/camera/beginView';
import type { RectangleCallback } from '../../api-v2/camera/digitalPtz';
import { ptzDirections, ptzTypes } from '../../api-v2/head/mediaTypes';
import { isRefusal } from '../../api-v2/request/answers';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { isListed } from './isListed';
import { isMade } from './isView';

/** Whether the web service refuses the view that it is asked about, by session. */
const questions = new Map<string, Promise<boolean>>();

/**
 * A digital-PTZ view that a panel holds, in any mode. As long as it does, the user wants to see it: the web service is asked for it
 * until it has made it, and again when it has lost it. The record stays the same meanwhile, and shows the whole camera.
 */
export class KeptView {
  readonly #view: Camera;
  readonly #isSearched: boolean;
  /** With the session in which the web service has made it, as long as that has it. */
  #made: Server | undefined;
  /** The same while nobody has answered yet whether that still has it. */
  #checked: Server | undefined;
  #isAsked = false;
  #isReleased = false;
  readonly #waiting = new Set<(view?: Camera) => void>();
  readonly #repetition: Repetition;

  /** @param isSearched whether it shows a search. It ends with that, and is made anew for the next one. */
  constructor(view: Camera, isSearched: boolean) {
    this.#view = view;
    this.#isSearched = isSearched;
    if (isMade(view)) this.#made = view.server.withSession(view.server.sessionId);
    this.#repetition = new Repetition({
      owner: view.server.id,
      getState: () => this.#state,
      ask: () => this.#ask(),
    });
    this.follow();
  }

  /** To be called when there may be another session, another search or another list of cameras. */
  follow(): void {
    if (this.#made && this.#made.sessionId !== this.#session) {
      if (!this.#isSearched) deleteView(this.#view, this.#made);
      this.#forget();
    }
    if (this.#state === 'failed') this.#repetition.repeat();
    else this.#repetition.follow();
  }

  /** A web service that has started anew knows no views, though the sessions of its systems go on. */
  async check(): Promise<void> {
    const made = this.#made;
    if (!made || this.#checked === made) return;
    this.#checked = made;
    const isLost = await this.#isRefused(made);
    if (this.#checked === made) this.#checked = undefined;
    if (this.#made !== made || !isLost) return;
    deleteView(this.#view, made); // whoever refuses it may have it all the same
    this.#forget();
    this.follow();
  }

  /** Such a web service has lost all views, and so one speaks for the others, unless it is refused. */
  async #isRefused({ sessionId }: Server): Promise<boolean> {
    const before = questions.get(sessionId);
    if (before && !(await before)) return false;
    const question = new Promise<boolean>((resolve) => {
      this.#view.ptzCanMove((status) => resolve(isRefusal(status)), ptzDirections.zoomIn);
    });
    if (before) return question;
    questions.set(sessionId, question);
    const isRefused = await question;
    questions.delete(sessionId);
    return isRefused;
  }

  /** Resolves with the view when it is made, or with nothing when it is released. */
  untilMade(): Promise<Camera | undefined> {
    if (this.#made) return Promise.resolve(this.#view);
    return new Promise((resolve) => this.#waiting.add(resolve));
  }

  /** Nobody holds it any more. */
  release(): void {
    this.#isReleased = true;
    this.#repetition.stop();
    if (this.#made) deleteView(this.#view, this.#made);
    this.#forget();
    this.#answer();
  }

  get #session(): string {
    return this.#isSearched ? `${state.search?.searchId ?? ''}` : this.#view.sourceCamera.server.sessionId;
  }

  get #state(): LinkState {
    if (this.#made) return 'known';
    if (this.#isAsked) return 'asking';
    const { sourceCamera, digitalPtzType } = this.#view;
    const isOffered = isListed(sourceCamera) && sourceCamera.digitalPtzTypes.includes(digitalPtzType ?? '');
    return isOffered && this.#session && getSystem(sourceCamera.server.id)?.loaded ? 'failed' : 'notAsked';
  }

  #ask(): void {
    const session = this.#session;
    const { sourceCamera, digitalPtzView } = this.#view;
    if (!digitalPtzView) return;
    const server = sourceCamera.server.withSession(session);
    this.#isAsked = true;
    const onMade: RectangleCallback = (_status, made) => {
      this.#isAsked = false;
      const isWanted = !this.#isReleased && session === this.#session;
      if (made && isWanted) this.#take(made, server);
      else if (made) deleteView(made, server);
      if (this.#isReleased) return;
      if (isWanted) this.#repetition.follow();
      else this.follow();
    };
    beginView(sourceCamera, digitalPtzView, onMade, this.#isSearched ? session : undefined);
    this.#repetition.follow();
  }

  #take({ id, server, ptz, ptzType, formats }: Camera, made: Server): void {
    this.#made = made;
    Object.assign(this.#view, { id, server, ptz, ptzType, formats });
    this.#tellMade();
  }

  #tellMade(): void {
    for (const [panel, item] of state.currentPanelItems.items.entries()) {
      if (item !== this.#view) continue;
      publish('panelDigitalPtzCreated', panel, item);
      publish('loadFramePanel', panel); // where a search rests, the panel has a picture of the whole camera
      tellOutside(({ Actions }) => Actions.PanelActions.digitalPtzCreated(panel));
    }
    this.#answer(this.#view);
  }

  #answer(view?: Camera): void {
    for (const resolve of this.#waiting) resolve(view);
    this.#waiting.clear();
  }

  #forget(): void {
    const { id, server, formats } = this.#view.sourceCamera;
    if (this.#made) publish('digitalPtzLost', this.#view); // a hand on it lets go
    this.#made = undefined;
    Object.assign(this.#view, { id, server, ptz: false, ptzType: ptzTypes.none, formats });
  }
}

/** @param server with the session in which the view was made: by now, its system may have another one */
function deleteView(view: Camera, server: Server): void {
  const made = Object.assign(view.cloneCamera(), { server });
  try {
    made.deleteDigitalPtzCamera();
  } catch {
    // The resource key is missing, and so the web service would refuse it.
  }
}

import { type LinkState, Repetition } from '@brinmoor/chain';
import { ptzDirections, ptzTypes } from '../../api-v2/head/mediaTypes';
import { isRefusal } from '../../api-v2/request/answers';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import type { DigitalPtzRectangle } from '../../api-v2/video/DigitalPtzRectangle';
import type { View } from '../../api-v2/video/View';
import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { isListed } from './isListed';
import { isMade } from './isView';
import { noteRectangle, rectangleOf, showPart, untilKnown } from './shownPart';

/** The place of a stored view whose settings a digital-PTZ view starts with. */
export type Origin = { readonly view: View; readonly slotIndex: number };

/** Whether the web service refuses the view that it is asked about, by session. */
const questions = new Map<string, Promise<boolean>>();

/**
 * A digital-PTZ view that a panel holds, in any mode. As long as it does, the user wants to see it: the web service is asked for it
 * until it has made it, and again when it has lost it. The record stays the same meanwhile, and shows the whole camera.
 */
export class KeptView {
  readonly #view: Camera;
  readonly #origin: Origin | undefined;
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
  constructor(view: Camera, isSearched: boolean, origin?: Origin) {
    this.#view = view;
    this.#isSearched = isSearched;
    this.#origin = origin;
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
    const { sourceCamera, digitalPtzType } = this.#view;
    const { view, slotIndex } = this.#origin ?? {};
    const server = sourceCamera.server.withSession(session);
    this.#isAsked = true;
    sourceCamera.createDigitalPtzCamera(
      (_status, made, first) => {
        this.#isAsked = false;
        const isWanted = !this.#isReleased && session === this.#session;
        if (made && isWanted) void this.#take(made, server, first);
        else if (made) deleteView(made, server);
        if (this.#isReleased) return;
        if (isWanted) this.#repetition.follow();
        else this.follow();
      },
      digitalPtzType ?? '',
      this.#isSearched ? session : undefined,
      view,
      slotIndex,
    );
    this.#repetition.follow();
  }

  async #take(
    { id, server, ptz, ptzType, formats }: Camera,
    made: Server,
    first?: DigitalPtzRectangle,
  ): Promise<void> {
    const view = this.#view;
    this.#made = made;
    Object.assign(view, { id, server, ptz, ptzType, formats });
    await untilKnown(view); // what the one before it has shown in the end
    if (this.#made !== made) return;
    const wanted = rectangleOf(view);
    if (wanted) await tryToShow(view, wanted);
    else if (first) noteRectangle(view, first);
    if (this.#made === made) this.#tellMade();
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

async function tryToShow(view: Camera, part: DigitalPtzRectangle): Promise<void> {
  try {
    await showPart(view, part);
  } catch {
    // The resource key is missing. The view shows its whole camera then.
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

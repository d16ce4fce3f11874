import { publish } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { _, N_ } from '../../core/texts';
import { createNoVideoNotice } from '../noVideoNotice';

/** What there is to say about a picture: nothing, it is old, its source has no frame, or none can be had. */
export type Trouble = 'none' | 'late' | 'empty' | 'broken';

const notices = {
  late: () => N_('acquiring video...'),
  empty: createNoVideoNotice,
  broken: createErrorNotice,
};

/** Keeps an old picture from passing for what is going on: it is dimmed, and the panel says why. */
export class PictureTrouble {
  #kind: Trouble = 'none';

  constructor(
    readonly canvas: HTMLCanvasElement,
    readonly panel: PanelIndex,
  ) {}

  get kind(): Trouble {
    return this.#kind;
  }

  /** Without trouble, the panel shows the camera's own text again. */
  tell(kind: Trouble): void {
    if (kind === this.#kind) return;
    this.#note(kind);
    if (kind === 'none') publish('showOsd', this.panel);
    else publish('setTextOsd', this.panel, notices[kind](), 'middle-center');
  }

  /** Somebody else has a say in what the panel says from now on. */
  forget(): void {
    this.#note('none');
  }

  #note(kind: Trouble): void {
    this.#kind = kind;
    this.canvas.classList.toggle('late', kind === 'late' || kind === 'broken');
  }
}

function createErrorNotice(): HTMLElement {
  const notice = document.createElement('span');
  notice.className = 'panelMsg';
  notice.textContent = _('Connection Error');
  return notice;
}

import { formatString } from '@brinmoor/localization/formatString';
import { html, render } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import type { Camera } from '../../api-v2/video/Camera';
import { CameraOsdInfo } from '../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../core/bus';
import { _ } from '../core/texts';
import { keyOf } from '../items/keyOf';
import { Dialog, dialogTitle } from '../kit/Dialog';
import { showAlert } from '../kit/modal/showAlert';
import { Table } from '../kit/table/Table';
import { getSystem } from '../state/queries';
import type { ConfigPage } from './ConfigPage';
import { readText } from './cameras/readText';
import { outcomeOf } from './outcome';
import { partOf } from './partOf';

type ApplyToDialogConfig = {
  node: HTMLElement;
  /** Whose on-screen text the others get. */
  camera: Camera;
  page: ConfigPage;
  onClosed: () => void;
};

type Row = { readonly camera: Camera; readonly isTicked: boolean };

/** In pixels. */
const LEAST_SIZE = { width: 275, height: 240 };

/** Gives the on-screen text of one camera to others of its system. */
export class ApplyToDialog {
  readonly #camera: Camera;
  readonly #page: ConfigPage;
  /** Each camera has a dialog of its own, and only one of them is meant. */
  readonly #name: string;
  readonly #table: Table<Row>;
  readonly #all: HTMLInputElement;
  readonly #apply: HTMLButtonElement;
  readonly #count: HTMLElement;
  #osd: CameraOsdInfo | undefined;

  constructor({ node, camera, page, onClosed }: ApplyToDialogConfig) {
    this.#camera = camera;
    this.#page = page;
    this.#name = `applyToDialog ${keyOf(camera)}`;
    const close = () => publish('hideDialog', this.#name);
    render(
      html`
        ${dialogTitle('videocam', _('Apply to Other Cameras'))}
        <div class="line filterList">
          <label class="box"><input class="all" type="checkbox" checked />${_('All')}</label>
          <label class="filter end">
            <input type="search" placeholder=${_('Filter')} aria-label=${_('Filter')} @input=${this.#filter} />
          </label>
        </div>
        <div class="rows"><table class="camerasTable" aria-label=${_('Cameras')}></table></div>
        <footer class="line foot dialogButtons">
          <p class="note" role="status"></p>
          <button class="apply fill end" type="button" @click=${() => this.#send()}>${_('Apply')}</button>
          <button class="cancel text" type="button" @click=${close}>${_('Cancel')}</button>
        </footer>
      `,
      node,
    );
    this.#all = partOf(node, '.all', HTMLInputElement);
    this.#all.addEventListener('change', () => {
      this.#show(this.#table.rows.map((row) => ({ ...row, isTicked: this.#all.checked })));
    });
    this.#apply = partOf(node, '.apply', HTMLButtonElement);
    this.#count = partOf(node, '.note');
    this.#table = new Table<Row>(partOf(node, 'table', HTMLTableElement), {
      keyOf: ({ camera }) => keyOf(camera),
      columns: [
        { name: 'tick', title: '', cell: (row) => this.#drawBox(row) },
        { name: 'name', title: _('Camera'), text: ({ camera }) => camera.name },
      ],
      order: [['name', 'ascending']],
    });

    const { ending } = page;
    new Dialog({ node, name: this.#name, leastSize: LEAST_SIZE, signal: ending });
    subscribe(
      'showApplyToDialog',
      (osd, asking) => void (keyOf(asking) === keyOf(camera) && this.#open(osd)),
      ending,
    );
    subscribe(
      'dialogHidden',
      (name) => {
        if (name !== this.#name) return;
        this.#osd = undefined;
        Object.assign(node.style, { width: '', height: '' }); // what the user has dragged
        onClosed();
      },
      ending,
    );
    page.whileShown((until) => until.addEventListener('abort', close, { once: true }));
  }

  get isOpen(): boolean {
    return this.#osd !== undefined;
  }

  #open(osd: CameraOsdInfo): void {
    this.#osd = Object.assign(new CameraOsdInfo(), osd);
    this.#show(this.#others().map((camera) => ({ camera, isTicked: true })));
    publish('showDialog', this.#name);
  }

  #others(): Camera[] {
    const cameras = getSystem(this.#camera.server.id)?.cameras ?? [];
    return cameras.filter(({ id, disabled }) => !disabled && `${id}` !== `${this.#camera.id}`);
  }

  #filter = ({ currentTarget }: Event): void => {
    if (currentTarget instanceof HTMLInputElement) this.#table.filter(currentTarget.value);
  };

  #drawBox({ camera, isTicked }: Row) {
    const onChange = () => {
      const rows = this.#table.rows.map((row) =>
        row.camera === camera ? { camera, isTicked: !isTicked } : row,
      );
      this.#show(rows);
    };
    return html`
      <label>
        <input type="checkbox" aria-label=${camera.name} .checked=${live(isTicked)} @change=${onChange} />
      </label>
    `;
  }

  /** The filter can hide some of those that are ticked, so their number stands beside the button. */
  #show(rows: readonly Row[]): void {
    this.#table.setRows(rows);
    const ticked = rows.filter(({ isTicked }) => isTicked);
    this.#all.checked = ticked.length === rows.length;
    this.#apply.disabled = ticked.length === 0;
    this.#count.textContent = formatString(_('{0} of {1} selected'), [ticked.length, rows.length]);
  }

  async #send(): Promise<void> {
    const osd = this.#osd;
    const listed = new Set(this.#others());
    const cameras = this.#table.rows.flatMap((row) =>
      row.isTicked && listed.has(row.camera) ? row.camera : [],
    );
    publish('hideDialog', this.#name);
    if (!osd) return;
    const failed = (await Promise.all(cameras.map((camera) => give(camera, osd)))).filter(
      (name) => name !== undefined,
    );
    if (failed.length === 0 || this.#page.ending.aborted) return;
    showAlert([_('Failed to apply the settings.'), ...failed].join('\n'));
  }
}

/** @returns the name of the camera where it may not have the text now */
const give = (camera: Camera, osd: CameraOsdInfo): Promise<string | undefined> =>
  new Promise((resolve) => {
    camera.config.setOsdInfo((status) => {
      const outcome = outcomeOf(status);
      if (outcome !== 'refused') readText(camera);
      resolve(outcome === 'confirmed' ? undefined : camera.name);
    }, osd);
  });

import { askAs } from '@brinmoor/chain/wish';
import { formatString } from '@brinmoor/localization/formatString';
import { html, render } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { ResponseStatus } from '../../api-v2/ResponseStatus';
import { isOverdue } from '../../api-v2/request/answers';
import type { Camera } from '../../api-v2/video/Camera';
import { CameraOsdInfo } from '../../api-v2/video/CameraOsdInfo';
import { publish, subscribe } from '../core/bus';
import { partOf } from '../core/elements';
import { _ } from '../core/texts';
import { keyOf } from '../items/keyOf';
import { Dialog, dialogTitle } from '../kit/Dialog';
import { askYesOrNo } from '../kit/modal/askYesOrNo';
import { Table } from '../kit/table/Table';
import { getSystem } from '../state/queries';
import type { ConfigPage } from './ConfigPage';
import { readText } from './cameras/readText';
import { FormEdit } from './FormEdit';
import { Order } from './Order';
import { describeFailure, describeFailures, outcomeOf } from './outcome';

type ApplyToDialogConfig = {
  node: HTMLElement;
  /** Whose on-screen text the others get. */
  camera: Camera;
  page: ConfigPage;
  onClosed: () => void;
};

/** Of a browser's six connections to a host, commands have these two to themselves: the time of each begins when it leaves. */
const AT_ONCE = 2;

type Row = { readonly camera: Camera; readonly isTicked: boolean };

/** In pixels. */
const LEAST_SIZE = { width: 275, height: 240 };

/** Gives the on-screen text of one camera to others of its system. */
export class ApplyToDialog {
  readonly #page: ConfigPage;
  readonly #camera: Camera;
  /** Each camera has a dialog of its own, and only one of them is meant. */
  readonly #name: string;
  readonly #table: Table<Row>;
  readonly #all: HTMLInputElement;
  readonly #apply: HTMLButtonElement;
  readonly #count: HTMLElement;
  /** Counts as edited from when the dialog opens: what is ticked there stays until it is sent, or given up. */
  readonly #form: FormEdit;
  #osd: CameraOsdInfo | undefined;

  constructor({ node, camera, page, onClosed }: ApplyToDialogConfig) {
    this.#page = page;
    this.#camera = camera;
    this.#name = `applyToDialog ${keyOf(camera)}`;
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
          <button class="apply fill end" type="button" @click=${() => this.#askAndSend()}>${_('Apply')}</button>
          <button class="cancel text" type="button" @click=${this.#close}>${_('Cancel')}</button>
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
    this.#form = new FormEdit({
      page,
      locked: ['.filterList', '.rows', '.apply', '.cancel'].map((part) => partOf(node, part)),
      onSettled: () => !this.isOpen && this.#form.setEdited(false),
    });

    const { ending } = page;
    new Dialog({ node, name: this.#name, leastSize: LEAST_SIZE, signal: ending });
    const isMeant = (asking?: Camera) => (asking ? keyOf(asking) === keyOf(camera) : page.isShown);
    subscribe('showApplyToDialog', (osd, asking) => void (isMeant(asking) && this.#open(osd)), ending);
    subscribe(
      'dialogHidden',
      (name) => {
        if (name !== this.#name) return;
        this.#osd = undefined;
        this.#form.setEdited(false);
        Object.assign(node.style, { width: '', height: '' }); // what the user has dragged
        onClosed();
      },
      ending,
    );
  }

  get isOpen(): boolean {
    return this.#osd !== undefined;
  }

  #open(osd: CameraOsdInfo): void {
    this.#osd = Object.assign(new CameraOsdInfo(), osd);
    if (!this.#form.isEdited) this.#begin();
    publish('showDialog', this.#name);
  }

  /** All are ticked at first. */
  #begin(): void {
    this.#show(this.#others().map((camera) => ({ camera, isTicked: true })));
    this.#form.setEdited(true);
  }

  #close = (): void => publish('hideDialog', this.#name);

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

  /** Some cameras may have gone since the dialog was opened. */
  #dropGone(): void {
    const others = this.#others();
    this.#show(this.#table.rows.filter(({ camera }) => others.includes(camera)));
  }

  /** All that are ticked get the text. Whoever has filtered for a few cameras may mean those alone, though. */
  #askAndSend(): void {
    this.#dropGone();
    const shown = this.#table.shownRows;
    const hidden = this.#table.rows.filter((row) => row.isTicked && !shown.includes(row));
    if (hidden.length === 0) {
      this.#send();
      return;
    }
    const question = _(
      'The filter hides {0} of the selected cameras. The text goes to all that are selected. Continue?',
    );
    askYesOrNo(formatString(question, [hidden.length]), () => this.#send(), this.#page.showing);
  }

  #send(): void {
    const osd = this.#osd;
    if (!osd) return;
    this.#dropGone(); // the user may have been asked for long
    const cameras = this.#table.rows.flatMap(({ camera, isTicked }) => (isTicked ? camera : []));
    if (cameras.length === 0) return;
    this.#form.save({
      order: new Order(osd),
      send: async (callback) => {
        const answers = await this.#giveToAll(cameras, osd);
        const failures = answers.filter(({ status }) => !status.success);
        const answered = new Set(answers.map(({ camera }) => camera));
        const unsent = cameras.filter((camera) => !answered.has(camera));
        const left = new Set([...failures.map(({ camera }) => camera), ...unsent]);
        this.#show(this.#table.rows.map(({ camera }) => ({ camera, isTicked: left.has(camera) })));
        // Cameras that are gone by now need no text, unless their whole system is away and may come back.
        const isNobodyWaiting = left.size === 0 || getSystem(this.#camera.server.id) !== undefined;
        callback(
          new ResponseStatus(failures.length === 0 && isNobodyWaiting, describeLeft(failures, left.size)),
        );
      },
      // It may have been closed meanwhile, and opened with another text.
      onConfirmed: () => {
        if (this.#osd === osd) this.#close();
        else if (this.isOpen) this.#begin();
      },
      failureText: _('Failed to apply the settings.'),
      readAgain: async () => undefined, // each camera has been read after its own answer
    });
  }

  /**
   * Goes on when the dialog is closed, but not for cameras that are gone by then, as all are after a log-out. When the system has
   * fallen silent, nothing more is sent.
   */
  async #giveToAll(cameras: readonly Camera[], osd: CameraOsdInfo): Promise<readonly Answer[]> {
    const waiting = [...cameras];
    const answers: Answer[] = [];
    const tell = () => {
      this.#count.textContent = formatString(_('Done: {0} of {1}'), [answers.length, cameras.length]);
    };
    const sendInTurn = async () => {
      for (let camera = waiting.shift(); camera; camera = waiting.shift()) {
        if (!this.#others().includes(camera)) continue;
        const answer = await give(camera, osd);
        answers.push(answer);
        if (isOverdue(answer.status)) waiting.length = 0;
        tell();
      }
    };
    tell();
    await Promise.all(Array.from({ length: AT_ONCE }, sendInTurn));
    const placeOf = ({ camera }: Answer) => cameras.indexOf(camera);
    return answers.toSorted((one, other) => placeOf(one) - placeOf(other)); // a report names them as the list does
  }
}

type Answer = { readonly camera: Camera; readonly status: ResponseStatus };

async function give(camera: Camera, osd: CameraOsdInfo): Promise<Answer> {
  const order = new Order(osd);
  const status = await new Promise<ResponseStatus>((resolve) => camera.config.setOsdInfo(resolve, osd));
  const outcome = outcomeOf(status);
  order.end(outcome);
  const read = () => askAs({ rank: 'detail' }, () => readText(camera));
  if (outcome !== 'refused') void order.untilStored().then(read);
  return { camera, status };
}

/** @param left how many cameras haven't got the text, also since nothing was sent to them */
function describeLeft(failures: readonly Answer[], left: number): string {
  const failed = failures.map(({ camera, status }) => ({
    name: camera.name,
    reason: describeFailure(status, ''),
  }));
  const unsent = left > failures.length ? _('Nothing was sent to the others. They are still selected.') : '';
  return [describeFailures(failed), unsent].filter(Boolean).join('\n');
}

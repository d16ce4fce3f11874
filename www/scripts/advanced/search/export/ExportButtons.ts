/*
 * Keeps two tool bar buttons in step with the search: one opens the export dialog, the other asks
 * for the picture of a camera. `#offer` derives their whole look from the shared state, once at
 * the start and again with each change that the bus or `followMeant` tells. It hides what no
 * loaded system permits and disables what has no object at present. The clicks do no work
 * themselves but publish a message that others act upon.
 */
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import { elementOf, type Place } from '../../core/elements';
import { _ } from '../../core/texts';
import { mode } from '../../core/types';
import { findMeant, followMeant } from '../../items/findMeant';
import { isSaveable } from '../../items/isSaveable';
import { getLoadedServers } from '../../state/queries';
import { maySomewhere } from '../../state/rights';
import { state } from '../../state/state';
import { enable } from '../enable';

/** What may change whether there is anything to save. */
const changes = [
  'modeChange',
  'loadedServersChanged',
  'searchCreated',
  'searchDestroyed',
  'videoExportStartTimeSet',
  'videoExportEndTimeSet',
] as const;

export type ExportButtonsConfig = { container: Place; downloadAndExport: Place; saveImage: Place };

/** Exports what lies between the marks of a search, and saves the picture that is shown, from the tool bar. */
export class ExportButtons {
  readonly #group: HTMLElement;
  readonly #export: HTMLElement;
  readonly #image: HTMLElement;

  constructor({ container, downloadAndExport, saveImage }: ExportButtonsConfig) {
    this.#group = elementOf(container);
    this.#export = elementOf(downloadAndExport);
    this.#image = elementOf(saveImage);
    this.#export.addEventListener('click', () => publish('showVideoExportDialog'));
    // `detail` counts the clicks in a row. A press by keyboard has 0 and must pass as well, so the
    // test is `<= 1` and not `=== 1`.
    this.#image.addEventListener('click', ({ detail }) => {
      const camera = this.#findCamera();
      if (camera && detail <= 1) publish('startImageDownload', camera); // a double click wants one picture
    });
    followMeant(() => this.#offer());
    for (const name of changes) subscribe(name, () => this.#offer());
    this.#offer();
  }

  /** The searched camera whose picture is saved. */
  #findCamera(): Camera | undefined {
    // Read afresh for each look and each click, so a click acts on what is meant at that moment,
    // not on what the tool tip named.
    const item = findMeant()?.item;
    return isSaveable(item, state.search) ? item : undefined;
  }

  #offer(): void {
    // In other modes the buttons keep their last look. That is why `modeChange` is among the
    // changes: without it they would be out of date on return.
    if (state.modes.main !== mode.search) return;
    const servers = getLoadedServers();
    const [mayExport, maySave] = [maySomewhere('export', servers), maySomewhere('saveRecorded', servers)];
    this.#export.classList.toggle('hide', !mayExport);
    this.#image.classList.toggle('hide', !maySave);
    this.#group.classList.toggle('hide', !mayExport && !maySave); // or it would leave its line behind
    enable(
      this.#export,
      _('Export and Download Video'),
      state.exportMarks.start && state.exportMarks.end
        ? undefined
        : _('Export Start and Stop positions have not been marked.'),
    );
    const camera = this.#findCamera();
    enable(
      this.#image,
      camera ? `${_('Save Image')}: ${camera.name}` : _('Save Image'),
      camera ? undefined : _('No image available at current position.'),
    );
  }
}

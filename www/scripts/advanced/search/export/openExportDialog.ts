/*
 * Runs the export dialog as a small state machine. The stage, the wished format and the size live
 * in the closure of one call; bus events and presses change them, and show() redraws content and
 * buttons from them. The export itself runs elsewhere: the dialog publishes its start, the
 * fetching of files and its end, and hears of progress, completion and failure. One abort signal
 * ties its listeners to the life of the dialog.
 */
import '../../../../css/advanced/export.css';
import { formatString } from '@brinmoor/localization/formatString';
import { html } from 'lit-html';
import type { VideoExport } from '../../../api-v2/video/VideoExport';
import { publish, subscribe } from '../../core/bus';
import { timeString } from '../../core/dates';
import type { ExportChoice } from '../../core/records';
import { _ } from '../../core/texts';
import { followNames } from '../../items/followNames';
import { askToConfirm } from '../../kit/modal/askToConfirm';
import { openModal } from '../../kit/modal/openModal';
import { showAlert } from '../../kit/modal/showAlert';
import { state } from '../../state/state';
import { serviceLinks } from '../../systems/serviceLinks';
import { LIFETIME } from './ExportSession';
import { chooseFormat, offerFormats } from './exportFormats';
import { choiceSection, filesSection, progressSection } from './exportSections';

/** `gone`: the web service has dropped the files, which can be had once more. */
type Stage =
  | { name: 'choosing' | 'gone' }
  | { name: 'exporting'; percent: number }
  | { name: 'complete'; videoExport: VideoExport; fetched: ReadonlySet<number> };

/**
 * The set holds places of files, so one fetched twice counts once: of two files, both 0 and 1 must
 * be in it. An export without files is done at once.
 */
const isDone = (stage: Stage): boolean =>
  stage.name === 'complete' && stage.fetched.size === stage.videoExport.filenames.length;

/**
 * Takes the user from the choice of a format to the files, which hold just what the dialog has named. To close it ends the export,
 * unless the browser has begun to fetch the files.
 */
export function openExportDialog(
  choice: ExportChoice,
  wanted: string | undefined,
  onClosed: () => void,
): void {
  const ending = new AbortController();
  const { signal } = ending;
  let stage: Stage = { name: 'choosing' };
  // Kept apart from the list itself, so that a list that arrives empty is told from one still
  // awaited: the first shows that no format fits, the second that it is loading.
  let areFormatsKnown = state.exportFormats.length > 0;
  let wish = wanted;
  let size = 0;
  // Milliseconds at the press of Export, not at completion. The latest time for downloads that
  // describeStage() names is counted from here.
  let startedAt = 0;
  /** Of the question whether to end the export. It goes when the export is over, or a late answer would end the files. */
  let asking: AbortController | undefined;

  const listFormats = () => offerFormats(state.exportFormats, choice.selectedCameras);
  // The wish is kept even while it cannot be met, so it still takes effect if the formats arrive
  // later. Until then this finds nothing and Export stays disabled.
  const findFormat = () => chooseFormat(listFormats(), wish);

  const drawStage = () => {
    switch (stage.name) {
      case 'choosing':
      case 'gone':
        return choiceSection(choice, areFormatsKnown ? listFormats() : undefined, findFormat(), (chosen) => {
          // Needs no redraw, as the list already shows the pick and start() reads the wish through
          // findFormat().
          wish = chosen;
        });
      case 'exporting':
        return progressSection(stage.percent, size);
      case 'complete':
        return filesSection(stage.videoExport, size, onFetch);
    }
  };

  const describeStage = () => {
    if (stage.name === 'gone')
      return _(
        'The web service has removed the files. A download that was still running is incomplete: please choose a shorter time range.',
      );
    if (stage.name !== 'complete') return '';
    return isDone(stage)
      ? formatString(_('Downloads go on when you close this dialog, until {0} at the latest.'), [
          timeString(new Date(startedAt + LIFETIME)),
        ])
      : _('The export is ready. Its links end after a few minutes, or when you close this dialog.');
  };

  /** What is read out must change in an element that was there before. */
  const draw = () => html`
    <div id="videoExportDialog">
      ${drawStage()}
      <p class="note" role="status">
        ${describeStage()}
      </p>
    </div>
  `;

  // The content is drawn before the dialog exists, so draw() and what it calls must not touch it.
  const dialog = openModal({
    title: _('Export Video'),
    content: draw(),
    buttons: {
      export: { text: _('Export'), onPress: start, disabled: findFormat() === undefined },
      end: { text: _('Cancel'), onPress: askToEnd },
    },
    size: { minWidth: 480 },
    onDismiss: askToEnd,
    onClosed: () => {
      // Comes before the publishing, so that the dialog no longer reacts to what the end of the
      // export sets off.
      ending.abort();
      asking?.abort();
      publish('endVideoExport');
      onClosed();
    },
  });

  // The only place that changes the stage. It is set first because draw() reads it.
  function show(next: Stage) {
    stage = next;
    // Progress leaves an open question standing; any other stage makes it pointless.
    if (stage.name !== 'exporting') asking?.abort();
    dialog.changeContent(draw());
    const isComplete = stage.name === 'complete';
    // After the files are gone, Export can be pressed again with the same choice.
    const canStart = stage.name !== 'exporting' && findFormat() !== undefined;
    dialog.changeButton('export', { disabled: !canStart, hidden: isComplete });
    dialog.changeButton('end', { text: isComplete ? _('Close') : _('Cancel') });
  }

  function start() {
    const format = findFormat();
    if (format === undefined) return;
    size = 0;
    startedAt = Date.now();
    // Shown before the export is asked for, so that an answer that comes at once finds the dialog
    // in the right stage.
    show({ name: 'exporting', percent: 0 });
    publish('startVideoExport', format, choice);
  }

  function askToEnd(): void {
    // Only a running export is worth a question. In any other stage Cancel, Close and dismissal
    // act at once.
    if (stage.name !== 'exporting') {
      dialog.close();
      return;
    }
    asking = new AbortController();
    askToConfirm(_('Are you sure you wish to cancel this video export?'), () => dialog.close(), undefined, {
      confirmText: _('Ok'),
      until: asking.signal,
    });
  }

  function onFetch(index: number) {
    // A press of the right button can arrive as both auxclick and contextmenu; the second one
    // stops here.
    if (stage.name !== 'complete' || stage.fetched.has(index)) return;
    publish('videoExportFetched');
    // Makes a new set instead of adding to the old one, which the stage type declares read-only.
    show({ ...stage, fetched: new Set([...stage.fetched, index]) });
  }

  function fail(isTooLong = false) {
    // A failure after completion means the files were dropped, so the dialog stays open and offers
    // the choice again.
    if (stage.name === 'complete') {
      show({ name: 'gone' });
      return;
    }
    dialog.close();
    // The unrecorded inputs are a part of all inputs, so equal lengths mean that none has
    // recordings. This reason goes before the time limit.
    if (choice.unrecorded.length === choice.inputs.length) showAlert(_('There is nothing to export.'));
    else if (isTooLong)
      showAlert(_('The export took longer than the web service allows. Please choose a shorter time range.'));
    else showAlert(_('The video export has failed.  Please try again.'));
  }

  addEventListener(
    'beforeunload',
    (event) => {
      const isNeeded = stage.name === 'exporting' || (stage.name === 'complete' && !isDone(stage));
      if (isNeeded) event.preventDefault(); // the browser asks before it closes the client, which ends the export
    },
    { signal },
  );
  subscribe(
    'videoExportProgress',
    (percent, bytes) => {
      // Set before show(), which draws it. Completion brings no size of its own, so the links show
      // the last one reported here.
      size = bytes;
      show({ name: 'exporting', percent });
    },
    signal,
  );
  subscribe(
    'videoExportComplete',
    (videoExport) => show({ name: 'complete', videoExport, fetched: new Set() }),
    signal,
  );
  subscribe('videoExportFailed', fail, signal);
  subscribe(
    'videoExportFormatsRetrieved',
    () => {
      areFormatsKnown = true;
      // Same stage, drawn anew: the list fills and Export is enabled if a format fits.
      show(stage);
    },
    signal,
  );
  // Joined after the subscription above, so that an answer given at once is not missed.
  if (!areFormatsKnown) void serviceLinks.exportFormats?.join();
  followNames(() => show(stage), signal);
  // The end of the log-in has taken it away.
  subscribe(
    'videoExportEnded',
    () => {
      // While choosing, or once the files are gone, there is nothing to lose and the dialog stays
      // open.
      if (stage.name === 'exporting') fail();
      if (stage.name === 'complete') dialog.close();
    },
    signal,
  );
}

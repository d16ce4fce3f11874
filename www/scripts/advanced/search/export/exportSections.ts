/*
 * Renders the body of the export dialog as lit-html templates, one section for each step: the
 * choice with its formats, the progress, and the links to the files. The sections keep no state.
 * What they show comes in as arguments, and what the user does goes back through the callbacks, so
 * the caller has to render again after a change.
 */
import { formatString } from '@brinmoor/localization/formatString';
import { html, type TemplateResult } from 'lit-html';
import type { VideoExport } from '../../../api-v2/video/VideoExport';
import { dateString, timeString } from '../../core/dates';
import type { ExportChoice } from '../../core/records';
import { _ } from '../../core/texts';
import { glyph } from '../../kit/glyph';
import type { OfferedFormat } from './exportFormats';
import { followLink } from './saveFile';
import { sizeText } from './sizeText';

/**
 * What will be exported, and in which form.
 * @param offered the formats, once they are known
 */
export const choiceSection = (
  choice: ExportChoice,
  offered: readonly OfferedFormat[] | undefined,
  chosen: string | undefined,
  onChoose: (format: string) => void,
): TemplateResult => html`
  <section class="exportDialogSection section1">
    <dl class="facts">${describe(choice).map(([name, text]) => html`<dt>${name}</dt><dd>${text}</dd>`)}</dl>
    <label class="field">
      ${_('Format')}
      <select id="exportOutputFormats" @change=${({ target }: Event) => onChoose((target as HTMLSelectElement).value)}>
        ${offered?.map(
          ({ value, label, isVisible }) => html`
            <option value=${value} ?selected=${value === chosen} ?hidden=${!isVisible} ?disabled=${!isVisible}>
              ${label}
            </option>
          `,
        )}
      </select>
    </label>
    ${offered ? '' : html`<p class="note">${_('Loading…')}</p>`}
    ${offered && chosen === undefined ? html`<p class="bad">${_('The web service has no format for these inputs.')}</p>` : ''}
  </section>
`;

/**
 * The text is rounded and the bar is not: 41.6 percent and 1536 bytes read "42 % (1.5 KB)" while
 * the bar stands at 41.6.
 */
export const progressSection = (percent: number, size: number): TemplateResult => html`
  <section class="exportDialogSection section2">
    <p class="line">
      ${_('Exporting…')}<span class="note end">${Math.round(percent)} % (${sizeText(size)})</span>
    </p>
    <progress class="exportProgress" max="100" .value=${percent} aria-label=${_('Export')}></progress>
  </section>
`;

/**
 * @param size in bytes, of all files together
 * @param onFetch is called with the place of a file that may be fetched, which the browser's own menu can do as well
 */
export const filesSection = (
  videoExport: VideoExport,
  size: number,
  onFetch: (index: number) => void,
): TemplateResult => html`
  <section class="exportDialogSection section3">
    <ul class="exportLinkList">${videoExport.filenames.map((name, index) => {
      const onPress = () => onFetch(index);
      return html`
        <li class="exportDownload" @click=${onPress} @auxclick=${onPress} @contextmenu=${onPress}>
          <a class="line" href=${videoExport.getDownloadUri(index)} download=${name} @click=${followLink}>
            ${glyph('download')}<span>${name}</span>
          </a>
          <span class="fileSizeContainer">(<span class="fileSize">${sizeText(size)}</span>)</span>
        </li>
      `;
    })}</ul>
  </section>
`;

/**
 * Builds the rows of the facts list in choiceSection, each a name and its text.
 */
function describe({ inputs, unrecorded, start, end, clock }: ExportChoice): [name: string, text: string][] {
  // Both ends are told by the clock of the choice, which also words the time zone row, so the
  // three rows agree. A last mark at 12:00:05.300 reads as 12:00:06 here, since readExportChoice
  // ends the span at the next whole second.
  const textOf = (time: Date) => `${dateString(time, clock)} ${timeString(time, clock)}`;
  const zone = clock.isOfRecorder ? _('Server time ({0})') : _('Client time ({0})');
  // Compares by identity, which works because readExportChoice filters the unrecorded inputs out
  // of this same array. Copies of them would be listed in both rows.
  const held = inputs.filter((input) => !unrecorded.includes(input));
  // A row without items is dropped. With inputs A, B and C, of which C has no recordings, the rows
  // read "A, B" and "C"; if none has any, only the second row is left.
  const listed = [
    { name: _('Inputs'), items: held },
    { name: _('No recordings'), items: unrecorded },
  ].filter(({ items }) => items.length > 0);
  // The zone is asked for the start alone, so one text stands for the whole span.
  return [
    [_('From'), textOf(start)],
    [_('To'), textOf(end)],
    [_('Time zone'), formatString(zone, [clock.zoneText(start)])],
    ...listed.map(({ name, items }): [string, string] => [name, items.map((item) => item.name).join(', ')]),
  ];
}

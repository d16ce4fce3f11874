import { formatString } from '@brinmoor/localization/formatString';
import { html, type TemplateResult } from 'lit-html';
import type { VideoExport } from '../../../api-v2/video/VideoExport';
import { _ } from '../../core/texts';
import { glyph } from '../../kit/glyph';
import { state } from '../../state/state';
import { getExportInputs, getExportSpan } from './exportChoice';
import type { OfferedFormat } from './exportFormats';
import { sizeText } from './sizeText';

/** What will be exported, and in which form. */
export const choiceSection = (
  offered: readonly OfferedFormat[],
  chosen: string | undefined,
  onChoose: (format: string) => void,
): TemplateResult => html`
  <section class="exportDialogSection section1">
    <dl class="facts">${describeChoice().map(([name, text]) => html`<dt>${name}</dt><dd>${text}</dd>`)}</dl>
    <label class="field">
      ${_('Format')}
      <select id="exportOutputFormats" @change=${({ target }: Event) => onChoose((target as HTMLSelectElement).value)}>
        ${offered.map(
          ({ value, label, isVisible }) => html`
            <option value=${value} ?selected=${value === chosen} ?hidden=${!isVisible} ?disabled=${!isVisible}>
              ${label}
            </option>
          `,
        )}
      </select>
    </label>
    ${chosen === undefined ? html`<p class="bad">${_('The web service has no format for these inputs.')}</p>` : ''}
  </section>
`;

export const progressSection = (percent: number, size: number): TemplateResult => html`
  <section class="exportDialogSection section2">
    <p class="line">
      ${_('Exporting…')}<span class="note end">${Math.round(percent)} % (${sizeText(size)})</span>
    </p>
    <progress class="exportProgress" max="100" .value=${percent} aria-label=${_('Export')}></progress>
  </section>
`;

/** @param size in bytes, of all files together */
export const filesSection = (videoExport: VideoExport, size: number): TemplateResult => html`
  <section class="exportDialogSection section3">
    <ul class="exportLinkList">${videoExport.filenames.map(
      (name, index) => html`
        <li class="exportDownload">
          <a class="line" href=${videoExport.getDownloadUri(index)} download=${name}>
            ${glyph('download')}<span>${name}</span>
          </a>
          <span class="fileSizeContainer">(<span class="fileSize">${sizeText(size)}</span>)</span>
        </li>
      `,
    )}</ul>
  </section>
`;

function describeChoice(): [name: string, text: string][] {
  const { searchClock } = state;
  const textOf = (time: Date) => `${searchClock.dateText(time)} ${searchClock.timeText(time)}`;
  const span = getExportSpan();
  if (!span) return [];
  const zone = searchClock.isServerTime ? _('Server time ({0})') : _('Client time ({0})');
  return [
    [_('From'), textOf(span.start)],
    [_('To'), textOf(span.end)],
    [_('Time zone'), formatString(zone, [searchClock.zoneText(span.start)])],
    [
      _('Inputs'),
      getExportInputs()
        .map(({ name }) => name)
        .join(', '),
    ],
  ];
}

import { html, type TemplateResult } from 'lit-html';
import { canLengthen, canShorten } from '../../core/limits';
import { _ } from '../../core/texts';
import { glyph } from '../../kit/glyph';

/**
 * What lies below a frame of a thumbnail search: its time, and buttons whose work is the thumbnail control bar's.
 * @param span of the search whose frame is there, if any, in milliseconds
 */
export const thumbnailBar = (
  timestamp: string | TemplateResult,
  span: number | undefined,
): TemplateResult => html`
  <div class=${span ? 'thumbnailOsdContainer videoThumbnailOsd' : 'thumbnailOsdContainer'}>
    <span class="timestamp">${timestamp}</span>
    <button class="Play" type="button" title=${_('Play from here')} ?disabled=${!span}>${glyph('play')}</button>
    <button class="zoomIn" type="button" title=${_('Shorter time range')} ?disabled=${!span || !canShorten(span)}>
      ${glyph('zoom_in')}
    </button>
    <button class="zoomOut" type="button" title=${_('Longer time range')} ?disabled=${!span || !canLengthen(span)}>
      ${glyph('zoom_out')}
    </button>
  </div>
`;

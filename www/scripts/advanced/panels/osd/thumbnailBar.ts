import { html, type TemplateResult } from 'lit-html';
import { _ } from '../../core/texts';
import { glyph } from '../../kit/glyph';

/** What lies below a frame of a thumbnail search: its time, and buttons whose work is the thumbnail control bar's. */
export const thumbnailBar = (timestamp: string, hasFrame: boolean): TemplateResult => html`
  <div class=${hasFrame ? 'thumbnailOsdContainer videoThumbnailOsd' : 'thumbnailOsdContainer'}>
    <span class="timestamp">${timestamp}</span>
    <button class="Play" type="button" title=${_('Play from here')} ?disabled=${!hasFrame}>${glyph('play')}</button>
    <button class="zoomIn" type="button" title=${_('Shorter time range')} ?disabled=${!hasFrame}>
      ${glyph('zoom_in')}
    </button>
    <button class="zoomOut" type="button" title=${_('Longer time range')} ?disabled=${!hasFrame}>
      ${glyph('zoom_out')}
    </button>
  </div>
`;

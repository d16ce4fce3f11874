/*
 * Lays out the search bar as one lit-html template: the range with its time zone on top, the
 * playback buttons in the middle, the timeline below. It holds no state and listens to nothing;
 * elements carry ids or classes by which other code can find them. Texts are looked up at each
 * call. The values of disabled, hidden and checked are fixed parts of the template, so rendering
 * it again into the same place leaves them as they have since been set.
 */
import { html, type TemplateResult } from 'lit-html';
import { _ } from '../core/texts';
import { type GlyphName, glyph } from '../kit/glyph';

/** The search bar: what to search, the playback, and the timeline with a row for each input. */
export const searchFrame = (): TemplateResult => html`
  <div class="SearchTimeRange line">
    <div class="searchTime line" role="group" aria-label=${_('Start')}>
      <span>${_('Start')}</span>
      <input id="startDate" type="date" aria-label=${_('Start date')} />
      <input id="startTime" type="time" aria-label=${_('Start time')} />
    </div>
    <div class="searchTime line" role="group" aria-label=${_('End')}>
      <span>${_('End')}</span>
      <input id="endDate" type="date" aria-label=${_('End date')} />
      <input id="endTime" type="time" aria-label=${_('End time')} />
    </div>
    <div class="timezoneContainer" role="radiogroup" aria-label=${_('Time zone')}>
      <label><input id="timezoneClient" type="radio" name="searchZone" checked /><span>${_('Client time')}</span></label>
      <label><input id="timezoneServer" type="radio" name="searchZone" /><span>${_('Server time')}</span></label>
    </div>
    <button id="SearchButton" class="fill" type="button" disabled>${_('Search')}</button>
    <button id="quickExportButton" class="end" type="button" disabled title=${_('Quick Export')}>
      ${glyph('download')}<span>${_('Quick Export')}</span>
    </button>
  </div>
  <div class="playback">
    <div class="line">
      ${steer('shiftLeft', _('Earlier'), 'arrow_left')} ${steer('zoomOut1', _('Zoom out'), 'zoom_out')}
      ${steer('zoomIn1', _('Zoom in'), 'zoom_in')} <time id="timestamp"></time>
    </div>
    <div id="imgButtons" class="line" role="group" aria-label=${_('Playback')}>
      ${steer('CtrlBtn0', _('Step back'), 'skip_next', 'flip')}
      ${steer('CtrlBtn1', _('Fast reverse'), 'fast_forward', 'flip')}
      ${steer('CtrlBtn2', _('Reverse'), 'play', 'flip')} ${steer('CtrlBtn3', _('Pause'), 'pause')}
      ${steer('CtrlBtn4', _('Forward'), 'play')} ${steer('CtrlBtn5', _('Fast forward'), 'fast_forward')}
      ${steer('CtrlBtn6', _('Step forward'), 'skip_next')}
    </div>
    <div class="line">
      <output id="PlayStat"></output>
      <span class="key freeRun">${_('Free run')}</span>
      <span class="key motion">${_('Motion')}</span>
      <span class="key alarm">${_('Alarm')}</span>
      ${steer('zoomIn2', _('Zoom in'), 'zoom_in')} ${steer('zoomOut2', _('Zoom out'), 'zoom_out')}
      ${steer('shiftRight', _('Later'), 'arrow_right')}
    </div>
  </div>
  <div id="metaBar">
    <div id="Scroll"></div>
    <div id="timelineContainer">
      <div class="timeline"></div>
      <div class="exportStart" hidden></div>
      <div class="exportEnd" hidden></div>
    </div>
    <div id="TimelineSlider"></div>
  </div>
`;

/**
 * Makes a button that shows only a picture, so the title is what gives it a name. Buttons that
 * lead back reuse the forward picture with the class flip: "Step back" is skip_next, flipped. Each
 * id may occur once in a page, which is why the two pairs of zoom buttons end in 1 and 2. As a
 * const it exists only after the module has run this far, so searchFrame must not be called while
 * the module is still loading.
 */
const steer = (id: string, name: string, picture: GlyphName, look = '') => html`
  <button id=${id} class=${look} type="button" title=${name}>${glyph(picture)}</button>
`;

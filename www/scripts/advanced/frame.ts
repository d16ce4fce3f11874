/*
 * Builds the page's fixed skeleton as one lit-html template: the tool bar, the left column, the
 * panel area and the dialogs, which start hidden and mostly empty. The template calls small
 * helpers for the buttons and number fields that repeat, and the layout buttons draw themselves
 * from the same list of layouts in both of their groups. The helpers are constants declared below
 * their use, which works because they are read only when the template function runs, after the
 * module is evaluated. Texts are translated in that call too, so the translations must be on the
 * page before it. No listener is attached here.
 */
import { formatString } from '@brinmoor/localization/formatString';
import { html, svg, type TemplateResult } from 'lit-html';
import type { Layout } from '../api-v2/video/Layout';
import { COMPANY_NAME, PRODUCT_NAME } from './core/brand';
import { layouts } from './core/layouts';
import { selectorBounds } from './core/limits';
import { _ } from './core/texts';
import { type GlyphName, glyph } from './kit/glyph';

/**
 * All that stands on the page from the start. Widgets find their elements by id; each id and class here is also known to
 * scripts of host pages, so none may change.
 */
export const frame = (): TemplateResult => html`
  <header id="Toolbar" class="bar">
    <div class="brand">
      <button id="Logo" type="button" title=${_('About')}>
        <span class="mark" aria-hidden="true"></span><span>${COMPANY_NAME}</span>
      </button>
      ${barButton('hideShowNav', _('Hide navigation'), 'side_bar')}
    </div>
    <div id="ModeButtons" role="group" aria-label=${_('Mode')}>
      ${barButton('live', _('Live'), 'videocam', 'wordy')} ${barButton('search', _('Search'), 'search', 'wordy')}
      ${barButton('configuration', _('Configuration'), 'ptz_settings', 'wordy')}
    </div>
    <div id="SpecButtons" class="layouts" role="group" aria-label=${_('Layout')}>
      ${layouts.map((layout) => layoutButton('layout', layout))}
    </div>
    <div id="ThumbnailSpecButtons" class="layouts" role="group" aria-label=${_('Layout')}>
      ${layouts.map((layout) => layoutButton('thumbs', layout))}
    </div>
    <div id="SearchButtons" role="group">
      ${barButton('DownloadExport', _('Export and Download Video'), 'download')}
      ${barButton('SaveImage', _('Save Image'), 'image')}
    </div>
    <div id="SearchModeButtons" role="group">
      ${barButton('TimelineMode', _('Timeline'), 'metadata', 'wordy')}
      ${barButton('ThumbnailMode', _('Thumbnails'), 'layouts', 'wordy')}
    </div>
    ${stepper('Size', _('Size'), _('Lower size'), _('Raise size'), selectorBounds.size.initialValue)}
    ${stepper('Quality', _('Quality'), _('Lower quality'), _('Raise quality'), selectorBounds.quality.initialValue)}
    <div class="end">
      ${barButton('ptzControls', _('PTZ controls'), 'pan_tilt_zoom')}
      ${barButton('softTriggers', _('Soft Triggers'), 'toggle_on')}
      ${barButton('authButton', _('Authentication options'), 'user')}
    </div>
  </header>

  <nav id="Left">
    <button id="leftNavBanner" type="button"></button>
    <div id="CameraPanel" class="sideConf"></div>
    <div id="ViewPanel" class="sideConf"></div>
    <div id="MapPanel" class="sideConf"></div>
    <div id="GroupPanel" class="sideConf"></div>
    <div id="SearchPanel" class="sideConf"></div>
    <div id="ConfigPanel" class="sideConf"></div>
    <div id="sbbuttons" role="group" aria-label=${_('Section')}>
      ${sectionButton('sideBar1', _('Cameras'), 'videocam')} ${sectionButton('sideBar2', _('Groups'), 'folder')}
      ${sectionButton('sideBar3', _('Maps'), 'map')} ${sectionButton('sideBar4', _('Views'), 'layouts')}
    </div>
  </nav>

  <main id="Right">
    <div class="panelContainer"></div>
    <div class="SystemsPanel"><div id="configPage"></div></div>
    <section id="SearchBar" class="hide" aria-label=${_('Search bar')}></section>
    <p id="notify"><span id="frameRate"></span></p>
  </main>

  <div id="ptzControlsDialog" class="pageDialog" hidden></div>
  <div id="softTriggersDialog" class="pageDialog" hidden></div>
  <div id="aboutDialog" hidden>
    <span class="mark" aria-hidden="true"></span>
    <p class="name">${_(PRODUCT_NAME)}</p>
    <p class="note">${_('Version of')} <span class="buildDate"></span></p>
    <button id="licenseInfo" class="text" type="button">${_('Open-source notices')}</button>
    <button class="dismissButton fill" type="button">${_('Close')}</button>
  </div>
  <div id="licenseDialog" hidden><div class="licensesContainer"></div></div>
  <div id="loginCredentialsDialog" hidden></div>
`;

/**
 * The name serves twice, as the tooltip and as the text beside the picture, so both are translated
 * alike. The look becomes the whole class attribute: 'wordy' gives class="wordy", and without one
 * the attribute is there but empty.
 */
const barButton = (id: string, name: string, picture: GlyphName, look = '') => html`
  <button id=${id} class=${look} type="button" title=${name}>${glyph(picture)}<span>${name}</span></button>
`;

/**
 * Unlike the buttons of the tool bar, these get no title; their text carries a data attribute for
 * tooltips instead. The number in the id follows the place in the row, not the order of the panels
 * above it: sideBar2 belongs to the groups, whose panel is the fourth.
 */
const sectionButton = (id: string, name: string, picture: GlyphName) => html`
  <button id=${id} class="exchangeButton" type="button">
    ${glyph(picture)}<span data-dynamic-tooltips="true">${name}</span>
  </button>
`;

/**
 * One id yields four: 'Size' gives SizeSpan for the group, SizeDec and SizeInc for the buttons,
 * and Size itself for the field. The value is bound as a property, not as an attribute, and
 * lit-html writes it only when it differs from the one rendered before, so rendering the same
 * initial value again leaves alone what the user has typed. The numeric input mode merely picks an
 * on-screen keyboard; the field still takes any text, and no range is enforced here.
 */
const stepper = (id: string, name: string, lower: string, raise: string, value: number) => html`
  <div id=${`${id}Span`} class="stepper" role="group" aria-label=${name}>
    <span>${name}</span>
    <button id=${`${id}Dec`} type="button" title=${lower}>${glyph('remove')}</button>
    <input id=${id} title=${name} inputmode="numeric" autocomplete="off" aria-label=${name} .value=${`${value}`} />
    <button id=${`${id}Inc`} type="button" title=${raise}>${glyph('add')}</button>
  </div>
`;

/** @param prefix six characters, behind which the id has the number of panels */
const layoutButton = (prefix: string, layout: Layout) => html`
  <button
    id=${`${prefix}${layout.length}`}
    class=${layout.ws ? 'ToolbarButton ws_layout' : 'ToolbarButton'}
    type="button"
    title=${layout.length === 1 ? _('1 panel') : formatString(_('{0} panels'), [`${layout.length}`])}
  >
    ${pictureOf(layout)}
  </button>
`;

/** The panels of a layout in small. */
const pictureOf = ({ width, height, slots }: Layout) => html`
  <svg viewBox=${`0 0 ${width} ${height}`} preserveAspectRatio="none" aria-hidden="true">
    ${slots.map(
      ({ left, top, width, height }) => svg`
      <rect x=${left} y=${top} width=${width} height=${height} />
    `,
    )}
  </svg>
`;

import { measureText } from '@brinmoor/renderer/measureText';
import { html, nothing, type TemplateResult } from 'lit-html';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import type { OsdPlace } from '../../core/messages';
import { _ } from '../../core/texts';
import { type GlyphName, glyph } from '../../kit/glyph';
import type { TextPart } from './cameraText';
import { readFont } from './textFont';

/** What stands in a panel, and where. */
export type Words = {
  readonly content?: TemplateResult;
  readonly place: OsdPlace;
  readonly look?: 'OSD';
  /** Whether it goes on by itself. */
  readonly isClock?: boolean;
};

/** What somebody has a panel say. */
export type Notice = {
  readonly content: string | HTMLElement;
  readonly place: OsdPlace;
  /** Whether a click on the panel does something. */
  readonly isButton: boolean;
};

export const NOTHING: Words = { place: 0 };

/** @param isOverItem whether the panel shows something, over which the words must be readable */
export function noticeWords({ content, place, isButton }: Notice, isOverItem: boolean): Words {
  const look = isOverItem ? 'panelText overItem' : 'panelText';
  if (content instanceof HTMLElement)
    return { place, content: html`<div class=${`${look} withButtons`}>${content}</div>` };
  const said = html`${isOverItem ? nothing : glyph('videocam')}<span>${_(content)}</span>`;
  return {
    place,
    content: isButton
      ? html`<button class=${look} type="button">${said}</button>`
      : html`<div class=${look}>${said}</div>`,
  };
}

/** @param name of the camera: on a large wall, nobody knows by its place which one is missing */
export const errorWords = (text: string, picture: GlyphName, name: string): Words => ({
  place: 'middle-center',
  look: 'OSD',
  content: html`
    <div class="panelText osdContainer error">
      ${glyph(picture)}<span>${text}</span><small>${name}</small>
    </div>
  `,
});

const classNames: Readonly<Record<TextPart['kind'], string>> = {
  name: 'osd_name',
  time: 'osd_time',
  timezone: 'osd_timezone',
  date: 'osd_date',
};

/** One line, which the style sheet fits into the panel, whatever the panel's width becomes. */
export function cameraWords(osd: CameraOsdInfo, parts: readonly TextPart[], hasNoFont?: boolean): Words {
  if (osd.position === 0 || parts.length === 0) return NOTHING;
  const font = readFont(osd, hasNoFont);
  const texts = parts.map(
    ({ kind, text }, index) => `${index > 0 ? '\u00a0' : ''}${text}${kind === 'name' ? ' ' : ''}`,
  );
  const style = [
    `color: ${font.color}`,
    `font-family: ${font.family}`,
    `font-style: ${font.style}`,
    `font-weight: ${font.weight}`,
    `--text-size: ${font.size}pt`,
    `--text-width: ${measureText(texts.join(''), font)}`,
  ];
  return {
    place: osd.position,
    look: 'OSD',
    content: html`
      <div class=${font.isDark ? 'osdContainer dark' : 'osdContainer'} style=${style.join('; ')}>
        ${parts.map(({ kind }, index) => html`<span class=${`${classNames[kind]} ${font.classNames}`}>${texts[index]}</span>`)}
      </div>
    `,
  };
}

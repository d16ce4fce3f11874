import { glyphs } from '@brinmoor/icons';
import { html, type TemplateResult } from 'lit-html';

export type GlyphName = keyof typeof glyphs;

/** The character of a pictogram in the icon font. */
export const characterOf = (name: GlyphName): string =>
  String.fromCodePoint(Number.parseInt(glyphs[name], 16));

/** A pictogram. It says nothing to screen readers: whatever holds it has a name. */
export const glyph = (name: GlyphName): TemplateResult =>
  html`<span class="glyph" aria-hidden="true">${characterOf(name)}</span>`;

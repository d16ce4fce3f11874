/*
 * Binds the form fields for a camera's on-screen text to its settings, in both directions. A
 * change by the user goes out through `onChange` as just the properties that it touches, and
 * `draw` brings the resulting settings back into the fields. Nothing can be chosen until the first
 * `draw`. The lists of colours and styles are filled once, whereas fonts and sizes are filled at
 * each `draw`, since they depend on what the camera has stored.
 */
import { formatString } from '@brinmoor/localization/formatString';
import { html, render } from 'lit-html';
import { styleMap } from 'lit-html/directives/style-map.js';
import { osdPosition } from '../../../api-v2/head/fonts';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { partOf } from '../../core/elements';
import { _ } from '../../core/texts';
import { osdFonts } from '../../items/osdFonts';
import { setDisabled } from '../setDisabled';
import { choicesOf, colors, fontsFor, isFontOffered, sizesFor, styles } from './osdChoices';

type OsdFieldsConfig = {
  form: HTMLElement;
  /** What the user has chosen, and nothing besides. */
  onChange: (changes: Partial<CameraOsdInfo>) => void;
};

/**
 * The keys are also the names of the properties in `CameraOsdInfo`, which are read and written
 * through them, so they can't be renamed alone.
 */
const boxes = { name: '.osdName', time: '.osdTime', date: '.osdDate', timezone: '.osdTimezone' } as const;

/** Where the on-screen text of a camera stands, what it holds and how it looks. */
export class OsdFields {
  readonly #position: HTMLSelectElement;
  readonly #boxes: readonly (readonly [keyof typeof boxes, HTMLInputElement])[];
  readonly #lists: Readonly<Record<'font' | 'size' | 'color' | 'style', HTMLSelectElement>>;

  constructor({ form, onChange }: OsdFieldsConfig) {
    const list = (selector: string, read: (value: string) => Partial<CameraOsdInfo>) => {
      const element = partOf(form, selector, HTMLSelectElement);
      // Setting a value from code fires no `change` event, so `draw` never reports its own work as
      // a choice of the user.
      element.addEventListener('change', () => onChange(read(element.value)));
      return element;
    };
    this.#position = list('.osdPosition', (value) => ({ position: Number(value) }));
    this.#lists = {
      font: list('.fontname', (font) => ({ font })),
      size: list('.fontsize', (value) => ({ fontSize: Number(value) })),
      color: list('.fontcolor', (value) => ({ fontColor: Number(value) })),
      style: list('.fontstyle', (value) => {
        // One entry of this list stands for two properties, which are sent together. A look that
        // isn't found changes nothing.
        const style = styles.find(({ look }) => look === value);
        return style ? { fontStyle: style.fontStyle, fontWeight: style.fontWeight } : {};
      }),
    };
    this.#boxes = (Object.keys(boxes) as (keyof typeof boxes)[]).map((name) => {
      const box = partOf(form, boxes[name], HTMLInputElement);
      box.addEventListener('change', () => onChange({ [name]: box.checked }));
      return [name, box];
    });
    render(
      colors.map(
        ({ value, name }) =>
          html`<option value=${value} style=${styleMap({ '--color': cssColorOf(value) })}>${_(name)}</option>`,
      ),
      this.#lists.color,
    );
    render(
      styles.map(({ look, name }) => html`<option class=${look} value=${look}>${_(name)}</option>`),
      this.#lists.style,
    );
    this.#position.disabled = true; // until it is known what the camera has
    this.#setOff(true);
  }

  /** @param stored what the camera has, which can always be chosen again */
  draw(osd: CameraOsdInfo, stored: CameraOsdInfo): void {
    const { font, size, color, style } = this.#lists;
    // The options must be there before a value is chosen, because a select that is given a value
    // without an option shows nothing.
    render(fontsFor(stored).map(drawFont), font);
    render(
      sizesFor(stored).map((points) => html`<option value=${points}>${points}</option>`),
      size,
    );
    const choices = choicesOf(osd);
    choose(this.#position, osd.position);
    choose(font, choices.font);
    choose(size, choices.size);
    choose(color, choices.color);
    choose(style, choices.style);
    // The list itself gets the chosen colour in the same custom property that each of its options
    // carries.
    color.style.setProperty('--color', cssColorOf(choices.color));
    for (const [name, box] of this.#boxes) if (box.checked !== osd[name]) box.checked = osd[name];

    // The position stays open even when it is none, as it is the field that brings the others
    // back. They are disabled as long as no text is shown.
    setDisabled(this.#position, false);
    this.#setOff(osd.position === osdPosition.none);
  }

  #setOff(isOff: boolean): void {
    const fields = [...Object.values(this.#lists), ...this.#boxes.map(([, box]) => box)];
    for (const field of fields) setDisabled(field, isOff);
  }
}

/**
 * Leading zeros are filled in, since CSS needs all six digits: 255 is `ff` in hexadecimal and
 * becomes `#0000ff`.
 */
const cssColorOf = (color: number): string => `#${color.toString(16).padStart(6, '0')}`;

/** A list that is open stays so where nothing has changed. */
function choose(list: HTMLSelectElement, value: string | number): void {
  // A select holds text, so a number such as 12 is compared as `12`.
  if (list.value !== `${value}`) list.value = `${value}`;
}

/**
 * The quotes keep a font name with spaces or digits valid in CSS. A font without a fallback in
 * `osdFonts` gives its quoted name alone.
 */
const familyOf = (font: string): string =>
  [JSON.stringify(font), osdFonts[font]?.[1]].filter(Boolean).join(', ');

/**
 * A font that isn't offered still gets an option under its own value, so that a camera which has
 * it stored shows it as chosen.
 */
const drawFont = (font: string) =>
  isFontOffered(font)
    ? html`<option value=${font} style=${styleMap({ fontFamily: familyOf(font) })}>${font}</option>`
    : html`<option class="notSupported" value=${font}>${formatString(_('{0} (not supported)'), [font])}</option>`;

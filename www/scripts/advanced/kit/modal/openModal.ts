import { isComposing } from '@brinmoor/presses';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { ifDefined } from 'lit-html/directives/if-defined.js';
import { _ } from '../../core/texts';
import { endWithEscape } from '../escape';
import { glyph } from '../glyph';
import { noteFocus } from './noteFocus';

export type ModalButton = {
  text: string;
  disabled?: boolean;
  hidden?: boolean;
  /** The id of its element, for scripts of host pages. */
  id?: string;
  /** What a press does. Without it, the button closes the dialog. */
  onPress?: () => void;
};

/** How a dialog was closed: by a button, by the user without one, or by a call of `close`. */
export type ClosedBy<Name extends string> = Name | 'dismissed' | 'code';

/** In pixels, and never more than the window has. What is left out follows the content. */
export type ModalSize = { width?: number; minWidth?: number; height?: number; maxHeight?: number };

export type ModalConfig<Name extends string> = {
  title: string;
  /** Either a template, or an element of the page, which goes back to its place when the dialog is closed. */
  content: TemplateResult | HTMLElement;
  /** By names of your choice, in their order. Enter in a field presses the first one. */
  buttons?: Readonly<Record<Name, ModalButton>>;
  size?: ModalSize;
  className?: string;
  /** Whether the content is a short message, which screen readers read out at once, and no button has the focus yet. */
  isMessage?: boolean;
  /** Answers Escape and the "×". Without it, they close the dialog. */
  onDismiss?: () => void;
  /** Called once, when the dialog is gone from the page. */
  onClosed?: (by: ClosedBy<Name>) => void;
};

export type Modal<Name extends string> = {
  readonly element: HTMLDialogElement;
  /** Renames, hides or disables a button, or undoes that. */
  changeButton(name: Name, changes: Partial<ModalButton>): void;
  /** Puts another template in place of the first. */
  changeContent(content: TemplateResult): void;
  /** Does nothing when it is closed already. */
  close(): void;
};

let count = 0;

/**
 * Opens a dialog that holds up the page beneath it, also another dialog, until it is closed. Then nothing of it is left,
 * and the focus is where it was.
 *
 * ```ts
 * const dialog = openModal({
 *   title: _('Log In'),
 *   content: html`<label class="field">…</label>`,
 *   buttons: { ok: { text: _('OK'), disabled: true }, cancel: { text: _('Cancel') } },
 *   onClosed: (by) => by === 'ok' && logIn(),
 * });
 * dialog.changeButton('ok', { disabled: false });
 * ```
 */
export function openModal<Name extends string = never>(config: ModalConfig<Name>): Modal<Name> {
  const { title, className = '', size = {}, isMessage = false, onClosed } = config;
  const dismiss = config.onDismiss ?? (() => finish('dismissed'));
  const buttons = new Map(Object.entries<ModalButton>(config.buttons ?? {}) as [Name, ModalButton][]);
  const [main] = buttons.keys();
  let { content } = config;
  let isOpen = true;

  const element = document.createElement('dialog');
  element.className = `modal ${className}`;
  element.ariaLabel = title;
  element.tabIndex = -1;
  if (isMessage) element.role = 'alertdialog';
  const textId = `modalText${++count}`;
  if (isMessage) element.setAttribute('aria-describedby', textId);
  setSize(element.style, size);

  const putBack = content instanceof HTMLElement ? borrow(content) : undefined;

  const draw = () =>
    render(
      html`
        <h2>${title}</h2>
        <div id=${textId} class="content">${content}</div>
        ${buttons.size > 0 ? html`<footer>${[...buttons].map(drawButton)}</footer>` : nothing}
        <button class="close" type="button" title=${_('Close')} @click=${dismiss}>${glyph('clear')}</button>
      `,
      element,
    );

  const drawButton = ([name, { id, text, disabled, hidden }]: [Name, ModalButton]) => html`
    <button
      id=${ifDefined(id)}
      class=${name === main ? 'fill' : 'text'}
      type="button"
      ?disabled=${disabled}
      ?hidden=${hidden}
      @click=${() => press(name)}
    >${text}</button>
  `;

  function press(name: Name) {
    const button = buttons.get(name);
    if (!button || button.disabled || button.hidden) return;
    if (button.onPress) button.onPress();
    else finish(name);
  }

  function finish(by: ClosedBy<Name>) {
    if (!isOpen) return;
    isOpen = false;
    forgetEscape();
    element.close();
    putBack?.();
    element.remove();
    restoreFocus();
    onClosed?.(by);
  }

  element.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || isComposing(event) || !(event.target instanceof HTMLInputElement)) return;
    event.preventDefault(); // a form in the content would be sent
    if (main) press(main);
  });
  element.addEventListener('submit', (event) => event.preventDefault());
  // Both come of the back gesture of a tablet, which some browsers let nobody hold up for ever.
  element.addEventListener('cancel', (event) => {
    if (event.target !== element) return; // a field for files tells of the same
    event.preventDefault();
    dismiss();
  });
  element.addEventListener('close', () => finish('dismissed'));

  const restoreFocus = noteFocus(element);
  const forgetEscape = endWithEscape('modalDialog', dismiss);
  draw();
  document.body.append(element);
  element.showModal();
  // A message may open by itself, and the next key of whoever is typing would press its first button.
  if (isMessage) element.focus();
  letKeysScroll(element);

  return {
    element,
    changeButton(name, changes) {
      const button = buttons.get(name);
      if (!button) return;
      buttons.set(name, { ...button, ...changes });
      draw();
      // A button that can't be pressed any more would take the focus out of the dialog with it.
      if (document.activeElement?.matches('footer :is(:disabled, [hidden])')) element.focus();
    },
    changeContent(template) {
      content = template;
      draw();
      letKeysScroll(element);
    },
    close: () => finish('code'),
  };
}

/** Lets the focus reach a content that is too long for the dialog: not every browser scrolls it with the keys otherwise. */
function letKeysScroll(element: HTMLDialogElement): void {
  const content = element.querySelector<HTMLElement>('.content');
  if (content) content.tabIndex = content.scrollHeight > content.clientHeight ? 0 : -1;
}

function setSize(
  style: CSSStyleDeclaration,
  { width, minWidth = width, height, maxHeight = height }: ModalSize,
) {
  if (width) style.setProperty('--most-wide', `${width}px`);
  if (minWidth) style.setProperty('--least-wide', `${minWidth}px`);
  if (height) style.height = `${height}px`;
  if (maxHeight) style.setProperty('--most-high', `${maxHeight}px`);
}

/** Takes an element out of the page and shows it. What it returns puts it back as it was. */
function borrow(element: HTMLElement): () => void {
  const place = document.createComment('');
  const { hidden } = element;
  element.replaceWith(place);
  element.hidden = false;
  return () => {
    element.hidden = hidden;
    place.replaceWith(element);
  };
}

import { html } from 'lit-html';
import { _ } from '../../core/texts';
import { openModal } from './openModal';

type QuestionOptions = {
  confirmText?: string;
  cancelText?: string;
  /** Takes the question back, since what it is about has gone. */
  until?: AbortSignal;
};

/** Asks the user before something is done. Who closes the question without a button has decided nothing. */
export function askToConfirm(
  text: string,
  onConfirm?: () => void,
  onCancel?: () => void,
  { confirmText = _('OK'), cancelText = _('Cancel'), until }: QuestionOptions = {},
): void {
  const dialog = openModal({
    title: _('Confirm'),
    content: html`<p class="message">${text}</p>`,
    buttons: { confirm: { text: confirmText }, cancel: { text: cancelText } },
    className: 'confirmDialog',
    isMessage: true,
    onClosed: (by) => {
      if (by === 'confirm') onConfirm?.();
      if (by === 'cancel') onCancel?.();
    },
  });
  until?.addEventListener('abort', () => dialog.close(), { once: true });
}

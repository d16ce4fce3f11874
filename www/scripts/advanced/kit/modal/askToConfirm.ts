import { html } from 'lit-html';
import { _ } from '../../core/texts';
import { openModal } from './openModal';

/** Asks the user before something is done. Who closes the question without a button has decided nothing. */
export function askToConfirm(
  text: string,
  onConfirm?: () => void,
  onCancel?: () => void,
  { confirmText = _('OK'), cancelText = _('Cancel') }: { confirmText?: string; cancelText?: string } = {},
): void {
  openModal({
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
}

import { _ } from '../../core/texts';

/** Stands over the last picture, when no other can be had. */
export function createErrorNotice(): HTMLElement {
  const notice = document.createElement('span');
  notice.className = 'panelMsg';
  notice.textContent = _('Connection Error');
  return notice;
}

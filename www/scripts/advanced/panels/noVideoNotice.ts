import { _ } from '../core/texts';

/** Stands in a panel for which nothing has been recorded. */
export function createNoVideoNotice(): HTMLElement {
  const notice = document.createElement('span');
  notice.className = 'noVideoOsd';
  notice.textContent = _('No Video');
  return notice;
}

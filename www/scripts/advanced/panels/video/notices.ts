import { _ } from '../../core/texts';

const createNotice = (className: string, text: string): HTMLElement => {
  const notice = document.createElement('span');
  notice.className = className;
  notice.textContent = text;
  return notice;
};

/** Stands where nothing has been recorded. */
export const createNoVideoNotice = (): HTMLElement => createNotice('noVideoOsd', _('No Video'));

/** Stands over the last picture, when no other can be had. */
export const createErrorNotice = (): HTMLElement => createNotice('panelMsg', _('Connection Error'));

import { _ } from '../../core/texts';
import { askToConfirm } from './askToConfirm';

/** @param until takes the question back: a page gives `showing`, or something that ends before */
export const askYesOrNo = (question: string, onConfirm: () => void, until?: AbortSignal): void =>
  askToConfirm(question, onConfirm, undefined, { confirmText: _('Yes'), cancelText: _('No'), until });

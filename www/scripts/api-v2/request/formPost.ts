import { config } from '../head/config';
import { findFreeName } from './findFreeName';
import { type Parameters, toPairs } from './Request';

type FormField = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/**
 * Posts a form through a hidden frame. That reaches every web service and can upload a file, but the reply can't be
 * read. A value that is a field of the page is lent to the form until the reply is there, or its time has run out.
 * @param onEnd is told of either
 */
export function XSSPost(
  address: string,
  parameters: Record<string, Parameters[string] | FormField> = {},
  repeatKeys = false,
  onEnd?: () => void,
): void {
  const frame = document.createElement('iframe');
  const form = document.createElement('form');
  frame.name = form.target = findFreeName('KZWEB2Post');
  frame.hidden = form.hidden = true;
  form.action = address;
  form.method = 'post';
  form.acceptCharset = 'utf-8';
  const giveBack = Object.entries(parameters).map(([name, value]) => {
    if (value instanceof HTMLElement) return lend(value, name, form);
    form.append(...toPairs({ [name]: value }, repeatKeys).map(createHiddenField));
    return () => {};
  });
  document.body.append(frame, form);

  const end = () => {
    clearTimeout(timer);
    for (const give of giveBack) give();
    form.remove();
    frame.remove();
    onEnd?.();
  };
  const timer = setTimeout(end, config.requestTimeout);
  frame.onload = () => {
    if (frame.contentDocument?.URL !== 'about:blank') end(); // that is the empty frame itself, not yet the reply
  };
  form.submit();
}

/** Moves a field of the page into the form; the function returned puts it back where it was. */
function lend(field: FormField, name: string, form: HTMLFormElement): () => void {
  const place = document.createComment('');
  const ownName = field.name;
  field.replaceWith(place);
  field.name = name;
  form.append(field);
  if (field.type === 'file') form.enctype = 'multipart/form-data';
  return () => {
    field.name = ownName;
    place.replaceWith(field);
  };
}

function createHiddenField([name, value]: [name: string, value: string]): HTMLInputElement {
  return Object.assign(document.createElement('input'), { type: 'hidden', name, value });
}

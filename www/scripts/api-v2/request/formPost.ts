import { type Parameters, toPairs } from './Request';

type FormField = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

let frameCount = 0;

/**
 * Posts a form through a hidden frame. That reaches every web service and can upload a file, but the reply can't be
 * read. A value that is a field of the page is lent to the form until the reply is there.
 */
export function XSSPost(
  address: string,
  parameters: Record<string, Parameters[string] | FormField> = {},
  repeatKeys = false,
): void {
  const frame = document.createElement('iframe');
  const form = document.createElement('form');
  frame.name = form.target = `KZWEB2Post${++frameCount}`;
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

  frame.onload = () => {
    if (frame.contentDocument?.URL === 'about:blank') return; // the empty frame itself, not yet the reply
    for (const give of giveBack) give();
    form.remove();
    frame.remove();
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

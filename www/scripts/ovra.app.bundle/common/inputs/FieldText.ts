/**
 * The text of one field, between who types it and the owner that holds it.
 *
 * React would write the owner's text back after every letter. That loses letters when the owner answers late, breaks
 * off the composing of Chinese and Korean ones, moves the caret, and leaves passwords in the attributes of the page.
 * Here the field keeps what is typed, and only a text that the owner has not got from it is written into it.
 */
export class FieldText {
  #text: string | undefined;
  /** What the owner was told and has not answered yet, oldest first. */
  #unanswered: string[] = [];
  #isComposing = false;

  /** The owner gives a text: the answer to what was typed, or one of its own. */
  supply(field: HTMLInputElement, text: string | undefined): void {
    const answered = this.#unanswered.findLastIndex((told) => isSame(field, told, text));
    this.#unanswered = answered < 0 ? [] : this.#unanswered.slice(answered + 1);
    this.#text = text;
    this.#show(field);
  }

  /** The owner is being told what the field holds. */
  tell(field: HTMLInputElement): void {
    this.#unanswered.push(field.value);
  }

  /** Some letters take several keys. Writing into the field meanwhile would double or lose them. */
  startComposing(): void {
    this.#isComposing = true;
  }

  endComposing(field: HTMLInputElement): void {
    this.#isComposing = false;
    this.#show(field);
  }

  /** Nobody types any more: what the owner has refused goes. */
  leave(field: HTMLInputElement): void {
    this.#unanswered = [];
    this.#show(field);
  }

  #show(field: HTMLInputElement): void {
    if (this.#text === undefined || this.#isComposing || this.#unanswered.length > 0) return;
    if (isSame(field, field.value, this.#text)) return;
    const caret = field.selectionStart; // none in the kinds of field that keep it to themselves
    const isAtEnd = caret === field.value.length;
    field.value = this.#text;
    if (caret !== null && !isAtEnd) field.setSelectionRange(caret, caret);
  }
}

/** Who types 1.05 passes 1.0, which an owner of numbers answers with 1. */
function isSame({ type }: HTMLInputElement, shown: string, text: string | undefined): boolean {
  return shown === text || (type === 'number' && Boolean(shown && text) && Number(shown) === Number(text));
}

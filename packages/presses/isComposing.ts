/**
 * Whether a key still belongs to the composing of letters, as people write Chinese or Japanese: Enter takes what is proposed, and
 * Escape drops it. Safari tells of that key only when the composing is over, and then marks it by this code alone.
 */
export const isComposing = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229;

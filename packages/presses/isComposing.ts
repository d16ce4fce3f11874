/**
 * Whether a key still belongs to the composing of letters, as people write Chinese or Japanese: Enter takes what is proposed, and
 * Escape drops it. All browsers mark such a key by this code. What they say of a composition means less: Safari tells of the key only
 * when that is over, and the usual keyboard of Android never ends that of the last word.
 */
export const isComposing = ({ keyCode }: KeyboardEvent): boolean => keyCode === 229;

/** Latin letters with a stroke, which Unicode takes for letters of their own. */
const STROKED: Readonly<Record<string, string>> = { Đ: 'D', Ł: 'L', Ø: 'O' };

/**
 * A text as it is compared with what somebody types to find it: in whatever case, and in any language. Accents don't count, nor
 * the width of letters and digits, since not every keyboard has them all. What makes another sound of a Japanese letter stays.
 */
export const foldLetters = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .toUpperCase()
    .replace(/[ĐŁØ]/g, (letter) => STROKED[letter] ?? letter)
    .normalize();

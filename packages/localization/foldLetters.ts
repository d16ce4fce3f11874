/**
 * A text as it is compared with what somebody types to find it: in whatever case, and in any language. "İ" and "ı" count as
 * other forms of "i", which not every keyboard has.
 */
export const foldLetters = (text: string): string => text.toUpperCase().normalize().replaceAll('İ', 'I');

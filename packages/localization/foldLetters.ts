/**
 * A text as it is compared with what somebody types to find it: in whatever case, and in any language. "İ" and "ı", which not
 * every keyboard has, count as "i".
 */
export const foldLetters = (text: string): string => text.toUpperCase().normalize().replaceAll('İ', 'I');

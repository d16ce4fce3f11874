/** The class attribute of an element that has several classes, some of them only at times. */
export const classNames = (...names: readonly (string | false | undefined)[]): string =>
  names.filter(Boolean).join(' ');

/**
 * The fonts that browsers have for on-screen texts, by the names that systems use: a class for style sheets of host pages,
 * and its kind.
 */
export const osdFonts: Readonly<Record<string, readonly [className: string, generic: string]>> = {
  Georgia: ['georgia', 'serif'],
  'Palatino Linotype': ['palatino', 'serif'],
  'Times New Roman': ['times', 'serif'],
  Arial: ['arial', 'sans-serif'],
  'Arial Black': ['arialblack', 'sans-serif'],
  'Comic Sans MS': ['comicsans', 'cursive'],
  Impact: ['impact', 'sans-serif'],
  'Lucida Sans Unicode': ['lucida', 'sans-serif'],
  Tahoma: ['tahoma', 'sans-serif'],
  'Trebuchet MS': ['trebuchet', 'sans-serif'],
  Verdana: ['verdana', 'sans-serif'],
  'Courier New': ['courier', 'monospace'],
  'Lucida Console': ['lucidaConsole', 'monospace'],
};

/** Whether the user has asked for less motion. In style sheets, all times of `tokens.css` are 0 then. */
export const wantsLessMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

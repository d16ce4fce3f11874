/** Whether nobody has tapped anything, or pressed a key, since the page was loaded. */
export const isUntouched = (): boolean => navigator.userActivation?.hasBeenActive === false;

/** Runs before every file of browser tests. */
export {};

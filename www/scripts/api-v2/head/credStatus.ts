/** What a web service knows of an account that it has on a recorder. */
export const credStatus = { notPresent: 'notPresent', valid: 'valid', invalid: 'invalid' } as const;

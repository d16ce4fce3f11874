/** Thrown where a request can't be granted; whoever asked gets it as the answer. */
export class Refusal extends Error {
  constructor(
    errorText: string,
    readonly status = 200,
    readonly errorCode?: number,
  ) {
    super(errorText);
  }
}

export const sessionExpired = () => new Refusal('Session expired', 403);

/** For a path that was never there, or came with a later version. */
export const noSuchPath = (path: string) => new Refusal(`There is no ${path} here.`, 404);

export const notPermitted = () => new Refusal('Not permitted', 200, 3);

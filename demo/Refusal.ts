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

export const notPermitted = () => new Refusal('Not permitted', 200, 3);

/** How a call ended. It is the first argument of every callback of the library. */
export class ResponseStatus {
  constructor(
    readonly success = false,
    readonly errorText = '',
    readonly errorCode = 0,
    /** Set where the reply could not be read, and the text and the code only say what is likely. */
    readonly isPresumed?: true,
  ) {}
}

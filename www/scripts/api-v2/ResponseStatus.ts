/** How a call ended. It is the first argument of every callback of the library. */
export class ResponseStatus {
  constructor(
    readonly success = false,
    readonly errorText = '',
    readonly errorCode = 0,
  ) {}
}

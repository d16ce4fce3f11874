import type * as KZWEB2 from '../../api-v2';

/*
 * How each web service knows this device: as a display, or without a name, so that it can only send.
 */

/** Calls once the web service knows this device, or can't be told. */
type Register = (service: KZWEB2.Service, proceed: () => void) => void;

let load: (() => Promise<Register>) | undefined;

/** Says who registers this device, until the returned function is called. Nobody needs him before the first message. */
export function provideRegistrations(loadRegister: () => Promise<Register>): () => void {
  load = loadRegister;
  return () => {
    if (load === loadRegister) load = undefined;
  };
}

/** Calls once the web service knows this device, or has refused to. */
export function whenRegistered(service: KZWEB2.Service, proceed: () => void): void {
  if (!load) proceed();
  else
    load().then(
      (register) => register(service, proceed),
      () => proceed(),
    );
}

import type * as KZWEB2 from '../../api-v2';

/* How each web service knows this device: as a display, or without a name, so that it can only send. */

type Register = (service: KZWEB2.Service, proceed: () => void) => void;

let load: (() => Promise<Register>) | undefined;

/** Says what registers this device, until the returned function is called. It loads when it is first needed. */
export function provideRegistrations(loadRegister: () => Promise<Register>): () => void {
  load = loadRegister;
  return () => {
    if (load === loadRegister) load = undefined;
  };
}

/** Calls once the web service knows this device, or can't be told. */
export function whenRegistered(service: KZWEB2.Service, proceed: () => void): void {
  if (load) load().then((register) => register(service, proceed), proceed);
  else proceed();
}

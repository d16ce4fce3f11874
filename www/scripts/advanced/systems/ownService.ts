import { Service } from '../../api-v2/Service';

/** The web service that has served the page: it lies in the same directory. */
export const createOwnService = (): Service => new Service('', location.pathname.replace(/[^/]*$/, ''));

/** Milliseconds between two questions for the resource key. */
const KEY_PERIOD = 60_000;

/** Keeps the resource key that has come with the page up to date. */
export const keepResourceKey = (service: Service): void =>
  void setInterval(() => service.getResourceKey(() => {}), KEY_PERIOD);

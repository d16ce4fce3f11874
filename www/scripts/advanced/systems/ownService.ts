import { Service } from '../../api-v2/Service';

/** The web service that has served the page: it lies in the same directory. */
export const createOwnService = (): Service => new Service('', location.pathname.replace(/[^/]*$/, ''));

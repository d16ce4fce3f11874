import { N_ } from './texts';

export const COMPANY_NAME = 'Tandrel';
/** Its translations keep the company's name, so it stands here as a whole. */
export const PRODUCT_NAME = N_('Tandrel Web Client');

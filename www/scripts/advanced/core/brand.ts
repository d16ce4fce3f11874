export const COMPANY_NAME = 'Tandrel';
export const PRODUCT_NAME = `${COMPANY_NAME} Web Client`;

export { LiveRestore } from './LiveRestore';
export { readAddress } from './readAddress';
export { SearchRestore } from './SearchRestore';

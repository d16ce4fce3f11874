/** What the modules of the library and a few callers of long standing share under `KZWEB2.util.internal`. */
export { ajax } from '../request/ajax';

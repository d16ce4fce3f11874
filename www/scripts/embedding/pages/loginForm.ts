/** The log-in to the web service itself, which leads on to the page that was asked for. */
import { needCredentials } from './needCredentials';

needCredentials();

// Only the browser knows what stands behind the "#".
const path = document.querySelector<HTMLInputElement>('input[name="path"]');
if (path) path.value += location.hash;

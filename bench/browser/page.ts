import { dispatchForASecond } from './dispatch';

/** What the benchmark calls in this page. */
Object.assign(window, { dispatchForASecond });
document.title = 'ready';

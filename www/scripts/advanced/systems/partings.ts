/** How the time of a user at this browser ends. All of it loads at once, and early where the web service wants a log-in. */
export { askToLeave } from './askToLeave';
export { emptyStorage } from './emptyStorage';
export { hearOfLogin } from './hearOfLogin';
export { leave } from './leave';
export { returnToLogin } from './returnToLogin';

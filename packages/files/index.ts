export { isOnHomeScreen, saveFiles } from './saveFiles';

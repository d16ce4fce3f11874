import '../../../../css/advanced/pages/pageSystemAddIpCameras.css';
import type { PageScript } from '../ConfigPage';
import { DevicesPage } from '../devices/DevicesPage';

export { default as markup } from '../../../../partials/pageSystemAddIpCameras.html?raw';

/** The devices from which a system has its cameras over the network. */
export const start: PageScript = (page) => void new DevicesPage(page);

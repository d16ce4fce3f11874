import '../../../../css/advanced/pages/pageSystemAddIpCameras.css';
import type { PageScript } from '../ConfigPage';
import { DevicesPage } from '../devices/DevicesPage';

/** The devices from which a system has its cameras over the network. */
export const start: PageScript = (page) => void new DevicesPage(page);

import { PlainPage } from '../plain/PlainPage';

export const AudioDevicesPage = () => <PlainPage title={KZ.N_('Audio Devices')} />;

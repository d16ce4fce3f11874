import { PlainPage } from '../plain/PlainPage';

export const AudioDevicePage = () => <PlainPage title={KZ.N_('Audio Device')} isDetails />;

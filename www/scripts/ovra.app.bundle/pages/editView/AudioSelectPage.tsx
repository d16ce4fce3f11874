import { PlainPage } from '../plain/PlainPage';

export const AudioSelectPage = () => <PlainPage title={KZ.N_('Select Audio Device')} isDetails />;

import { PlainPage } from '../plain/PlainPage';

export const CameraSelectPage = () => <PlainPage title={KZ.N_('Select Camera')} isDetails />;

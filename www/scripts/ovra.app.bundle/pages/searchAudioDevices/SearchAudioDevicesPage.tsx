import { PlainPage } from '../plain/PlainPage';

export const SearchAudioDevicesPage = () => <PlainPage title={KZ._('Select Audio Device')} />;

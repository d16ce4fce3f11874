import { PlainPage } from '../plain/PlainPage';

export const SearchCamerasPage = () => <PlainPage title={KZ._('Select Camera')} />;

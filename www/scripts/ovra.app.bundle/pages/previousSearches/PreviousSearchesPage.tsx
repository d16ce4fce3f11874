import { PlainPage } from '../plain/PlainPage';

export const PreviousSearchesPage = () => <PlainPage title={KZ._('Previous Searches')} />;

import { PlainPage } from '../plain/PlainPage';

export const SearchSelectionPage = () => <PlainPage title={KZ._('Search')} />;

import { PlainPage } from '../plain/PlainPage';

export const ListSearchPage = () => <PlainPage title={KZ._('List Search')} />;

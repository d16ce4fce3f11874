import { PlainPage } from '../plain/PlainPage';

export const ViewsPage = () => <PlainPage title={KZ.N_('Views')} />;

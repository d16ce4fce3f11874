import { PlainPage } from '../plain/PlainPage';

export const GroupsPage = () => <PlainPage title={KZ.N_('Groups')} />;

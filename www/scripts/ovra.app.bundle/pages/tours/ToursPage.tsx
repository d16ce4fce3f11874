import { PlainPage } from '../plain/PlainPage';

export const ToursPage = () => <PlainPage title={KZ.N_('Tours')} />;

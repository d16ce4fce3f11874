import { PlainPage } from '../plain/PlainPage';

export const EditViewPage = () => <PlainPage title={KZ.N_('Edit View')} isDetails />;

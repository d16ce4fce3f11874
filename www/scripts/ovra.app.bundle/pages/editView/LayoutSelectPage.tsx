import { PlainPage } from '../plain/PlainPage';

export const LayoutSelectPage = () => <PlainPage title={KZ.N_('Select Layout')} isDetails />;

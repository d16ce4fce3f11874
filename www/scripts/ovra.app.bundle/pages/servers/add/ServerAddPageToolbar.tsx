import { Toolbar } from '../../../header/Toolbar';

export const ServerAddPageToolbar = () => <Toolbar title={KZ._('Get Started')} />;

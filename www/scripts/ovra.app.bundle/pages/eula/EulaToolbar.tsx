/*
 * Gives the agreement page a toolbar with a translated title.
 */
import { Toolbar } from '../../header/Toolbar';

export const EulaToolbar = () => <Toolbar title={KZ._('End-User Agreement')} />;

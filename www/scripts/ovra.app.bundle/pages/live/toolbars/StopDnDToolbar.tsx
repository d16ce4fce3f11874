import { Toolbar } from '../../../header/Toolbar';

/** The tool bar while the user arranges the panels. */
export const StopDnDToolbar = () => <Toolbar title={KZ._('Edit Panels')} />;

import { LivePanelGroup } from '../../panels/LivePanelGroup';
import type { LivePanelsProps } from './LivePanelsProps';

/** The live cameras, page by page. */
export const LivePanelView = (props: LivePanelsProps) => <LivePanelGroup {...props} />;

import type { Camera } from '../api-v2/video/Camera';
import { ApplyToDialog } from './administration/ApplyToDialog';
import { ConfigPage } from './administration/ConfigPage';
import { Tabs } from './administration/Tabs';
import { type ContainerConfig, elementOf, type NodeConfig, type Place } from './core/elements';
import type { PanelIndex } from './core/messages';
import { PanelPtz } from './panels/steering/PanelPtz';
import { SearchControlBar } from './search/bar/SearchControlBar';
import { SearchPlayStateDisplay } from './search/bar/SearchPlayStateDisplay';
import { SearchTimestamp } from './search/bar/SearchTimestamp';
import {
  SearchBar,
  SearchMetadataContent,
  SearchSelector,
  SearchTimeline,
  VideoExportDialog,
} from './search/searchParts';
import { SearchTimelineMenu } from './search/timeline/SearchTimelineMenu';

type SpanConfig = { initialStart?: Date; initialEnd?: Date };

/** What scripts of host pages tell each widget. */
export type HostConfigs = {
  applyToDialog: { node: Place; camera: Camera };
  panelPtz: { panelId: PanelIndex; panelNode: Place };
  searchBar: NodeConfig;
  searchControlBar: ConstructorParameters<typeof SearchControlBar>[0];
  searchMetadataContent: ContainerConfig;
  searchPlayStateDisplay: NodeConfig;
  searchSelector: SpanConfig;
  searchTimeline: SpanConfig;
  searchTimelineMenu: { selector?: string };
  searchTimestamp: NodeConfig;
  tabs: { tabs: Place; content: Place; tabParams?: readonly unknown[] };
  videoExportDialog: ContainerConfig;
};

/** Widgets that the client has inside of others, or on its administration pages. Only scripts of host pages make them alone. */
export const hostWidgets: { readonly [Name in keyof HostConfigs]: (config: HostConfigs[Name]) => unknown } = {
  applyToDialog: ({ node, camera }) => {
    const place = elementOf(node);
    return new ApplyToDialog({ node: place, camera, page: lastingPage(place), onClosed: () => {} });
  },
  panelPtz: ({ panelId, panelNode }) => {
    const node = elementOf(panelNode);
    const findPicture = () => ({ x: 0, y: 0, width: node.clientWidth, height: node.clientHeight });
    return new PanelPtz({ panelId, panelNode: node, findPicture });
  },
  searchBar: (config) => new SearchBar(config),
  searchControlBar: (config) => new SearchControlBar(config),
  searchMetadataContent: () => new SearchMetadataContent(onPage),
  searchPlayStateDisplay: (config) => new SearchPlayStateDisplay(config),
  searchSelector: (config) => new SearchSelector({ ...onPage, ...config }),
  searchTimeline: (config) => new SearchTimeline({ ...onPage, ...config }),
  searchTimelineMenu: () => new SearchTimelineMenu(onPage),
  searchTimestamp: (config) => new SearchTimestamp(config),
  tabs: ({ tabs, content, tabParams = [] }) => {
    const place = elementOf(content);
    const [systemId] = tabParams;
    const page = lastingPage(place, systemId === undefined ? undefined : `${systemId}`);
    return new Tabs({ page, tabs: elementOf(tabs), content: place, parameters: tabParams });
  },
  videoExportDialog: () => new VideoExportDialog(),
};

/** These find their parts by the ids that the search bar has for them, wherever on the page. */
const onPage: NodeConfig = { node: document.body };

/** Stands for a page that is the host's own, and which this client neither hides nor ends. */
function lastingPage(container: HTMLElement, systemId?: string): ConfigPage {
  const page = new ConfigPage('', container, systemId);
  page.show();
  return page;
}

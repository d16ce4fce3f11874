import '../../../css/advanced/search.css';

export { SearchBar } from './bar/SearchBar';
export { SearchSelector } from './bar/SearchSelector';
export { VideoExportDialog } from './export/VideoExportDialog';
export { SearchInputs } from './inputs/SearchInputs';
export { SearchRun } from './run/SearchRun';
export { searchFrame } from './searchFrame';
export { SearchMetadataContent } from './timeline/SearchMetadataContent';
export { SearchTimeline } from './timeline/SearchTimeline';

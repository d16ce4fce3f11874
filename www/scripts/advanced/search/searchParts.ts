import '../../../css/advanced/search.css';
import '../../../css/advanced/searchTimeline.css';

export { SearchBar } from './bar/SearchBar';
export { SearchSelector } from './bar/SearchSelector';
export { ExportButtons } from './export/ExportButtons';
export { ImageSaver } from './export/ImageSaver';
export { VideoExportDialog } from './export/VideoExportDialog';
export { VideoExportRun } from './export/VideoExportRun';
export { SearchInputs } from './inputs/SearchInputs';
export { SearchRun } from './run/SearchRun';
export { searchFrame } from './searchFrame';
export { ThumbnailFrames } from './ThumbnailFrames';
export { SearchMetadataContent } from './timeline/SearchMetadataContent';
export { SearchTimeline } from './timeline/SearchTimeline';

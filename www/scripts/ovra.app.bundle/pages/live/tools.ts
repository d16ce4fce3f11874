/** What the live page can do beyond showing video. It is loaded in one piece, after the first picture. */
export { AudioSearchSelection } from '../../footer/AudioSearchSelection';
export { TourProgressBar } from '../../footer/TourProgressBar';
export { DragDropToolbar } from '../../header/DragDropToolbar';
export { FocusToolbar } from '../../header/focus/FocusToolbar';
export { LiveActionMenuContainer } from '../../overlays/actionmenu/LiveActionMenuContainer';
export { LiveContextMenu } from './LiveContextMenu';
export { MenuBarSelection } from './toolbars/MenuBarSelection';
export { SearchSelectionToolbar } from './toolbars/SearchSelectionToolbar';
export { StopDnDToolbar } from './toolbars/StopDnDToolbar';

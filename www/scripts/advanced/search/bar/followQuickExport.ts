import type { Server } from '../../../api-v2/Server';
import { publish, subscribe } from '../../core/bus';
import { isSearchGranted } from '../../items/searchRights';

/** Has a button export all that has been searched. With a mark set, the user wants a part of it. */
export function followQuickExport(button: HTMLButtonElement): void {
  let searched: Server | null = null;
  const marks = { start: false, end: false };
  const offer = () => {
    const isAllowed = searched !== null && isSearchGranted(searched, 'exportVideo');
    button.disabled = !isAllowed || marks.start || marks.end;
  };
  button.addEventListener('click', () => publish('showVideoExportDialog'));
  subscribe('searchMetadataRetrieved', ({ server }) => {
    searched = server;
    offer();
  });
  subscribe('serverLoggedOut', ({ server }) => {
    if (server.id === searched?.id) searched = null;
    offer();
  });
  subscribe('videoExportStartTimeSet', (time) => {
    marks.start = time !== null;
    offer();
  });
  subscribe('videoExportEndTimeSet', (time) => {
    marks.end = time !== null;
    offer();
  });
}

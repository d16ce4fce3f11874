import ApplicationActions from '../../actions/ApplicationActions';
import { appFlux } from '../../libs/appFlux';
import { Logger } from '../../libs/Logger';
import { stateContainer } from '../../stores/container/index';
import { CONTAINER_KEY, loadStorageData, toStorageData } from './container';
import { readDocument, writeDocument } from './documents';
import { gatherWrites } from './gatherWrites';
import { ownTexts } from './ownTexts';
import { parse } from './storedTexts';

const logger = Logger.getLogger('storage');

/** Beside the container's document, which all windows share, each has its own of how the lists look. */
const LISTS_KEY = 'lists';

/**
 * Loads the container's state, and writes it again after every change until the returned function is called. How lists
 * look is written a moment later, or when the application is put aside.
 */
export function keepContainer(): () => void {
  try {
    const document = readDocument(CONTAINER_KEY);
    const list = parse(ownTexts.get(LISTS_KEY) ?? '') ?? document.list;
    stateContainer.dispatch(loadStorageData({ ...document, list }));
  } catch (reason) {
    logger.error('load stored data', CONTAINER_KEY, reason); // a flux store that fails must not end the start
  }

  let written = stateContainer.getState();
  const { later, flush } = gatherWrites(() => {
    written = stateContainer.getState();
    writeDocument(CONTAINER_KEY, () => toStorageData(written));
    ownTexts.keep(LISTS_KEY, JSON.stringify(written.list));
    ownTexts.keepSites();
  });
  const unsubscribes = [
    stateContainer.subscribe(() => {
      const { service, settings, app, list } = stateContainer.getState();
      const isUrgent = service !== written.service || settings !== written.settings || app !== written.app;
      if (isUrgent || list !== written.list) later();
      if (isUrgent) flush();
    }),
    appFlux.listenTo(ApplicationActions.setRunState, flush),
  ];
  return () => {
    flush();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}

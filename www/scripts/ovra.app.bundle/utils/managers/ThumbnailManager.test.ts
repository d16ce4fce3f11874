/*
 * Tries one event per case against a live ThumbnailManager and checks which of two web services
 * still has its cached picture. The event is handed the key of the first service only, so the
 * second one shows whether more was dropped than had to be. Store and cache outlast a case, which
 * is why each ends with a reset.
 */
import { expect, onTestFinished, test } from 'vitest';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import ServiceActions from '../../actions/ServiceActions';
import { thumbnailCache } from '../../libs/video/thumbnailCache';
import { stateContainer } from '../../stores/container';
import {
  addWebService,
  deleteWebService,
  setWebServiceAuth,
  setWebServiceUrl,
} from '../../stores/container/service';
import ServiceStore from '../../stores/ServiceStore';
import { ThumbnailManager } from './ThumbnailManager';

/** Adds a web service with a picture of a camera, and gives its key. */
function add(url: string): string {
  stateContainer.dispatch(
    addWebService({ url, authType: 'none', passthrough: true, username: '', password: '' }),
  );
  const { slug } = ServiceStore.getServices().at(-1) ?? { slug: '' };
  // The key begins with the slug, so the pictures of one service can be told from those of
  // another.
  thumbnailCache.keep(`${slug}/1/|7-48`, 'data:,');
  return slug;
}

const hasPicture = (slug: string) => thumbnailCache.find(`${slug}/1/|7-48`) !== undefined;

test.each<{ what: string; happens: (slug: string) => void; kept: [boolean, boolean] }>([
  {
    what: 'another log-in',
    happens: (slug) => stateContainer.dispatch(setWebServiceAuth(slug, true, 'operator', 'secret')),
    kept: [true, true],
  },
  {
    what: 'another address',
    happens: (slug) => stateContainer.dispatch(setWebServiceUrl(slug, 'mill.example')),
    kept: [false, true],
  },
  {
    what: 'new numbers for its recorders',
    happens: (slug) => {
      const service = ServiceStore.getService(slug);
      if (service) ServiceActions.renumberServers(service, new Map([['1', '2']]));
    },
    kept: [false, true],
  },
  {
    what: 'deletion',
    happens: (slug) => stateContainer.dispatch(deleteWebService(slug)),
    kept: [false, true],
  },
  { what: 'a reset of all data', happens: forgetRun, kept: [false, false] },
])('after $what, the pictures of two web services are kept: $kept', async ({ happens, kept }) => {
  const manager = new ThumbnailManager();
  // The reset comes before the cleanup, while the manager still listens and can empty the cache
  // for the next case.
  onTestFinished(() => {
    forgetRun();
    manager.cleanup();
  });
  const slugs = [add('gate.example'), add('yard.example')] as const;

  happens(slugs[0]);
  // Polled, since the cache needn't have changed by the time the event returns.
  await expect.poll(() => slugs.map(hasPicture)).toEqual(kept);
});

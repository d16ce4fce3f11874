/** A grid of a web service's cameras, for those who work on the player. Only the development server offers this page. */
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { findCameras } from './findCameras';
import { Page } from './Page';
import { readOptions } from './readOptions';

const container = document.getElementById('ovra-app');
if (!container) throw new Error('The page has no element for the players.');

const options = readOptions(new URLSearchParams(location.search));
const site = await findCameras(options).catch((error: Error) => error);
performance.mark('players mounted');
createRoot(container).render(
  <StrictMode>
    <Page options={options} site={site} logger={console} />
  </StrictMode>,
);

/** Every widget in every state, for those who build with them. Only the development server offers this page. */
import '../globals';
import { createRoot } from 'react-dom/client';

const container = document.getElementById('ovra-app');
if (!container) throw new Error('The page has no element for the widgets.');

// Widgets mark texts while they load, so the globals come first.
const { Kit } = await import('./Kit');
createRoot(container).render(<Kit />);

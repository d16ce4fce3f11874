import '../../www/scripts/globals';
import { mountPanels, showFrames, writeTexts } from './dispatch';
import { loadAndWriteBack } from './storage';

/** What the benchmark calls in this page. */
Object.assign(window, { mountPanels, showFrames, writeTexts, loadAndWriteBack });
document.title = 'ready';

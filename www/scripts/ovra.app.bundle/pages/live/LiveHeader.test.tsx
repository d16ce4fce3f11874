/*
 * Follows the keyboard focus through the real page router while the tool bars of the live page
 * replace one another. A single test goes through the changes in a row on one rendering, so each
 * step builds on the bar that the last one has left.
 */
import { RendererContextWrapper } from '@brinmoor/renderer';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { PageTypes } from '../../libs/PageTypes';
import { PanelSelectionTypes } from '../../libs/video/PanelSelectionTypes';
import { PageRouter } from '../../PageRouter';
import { FocusToolbar, SearchSelectionToolbar } from './lateTools';

const id = 'live';
const button = (name: string) => page.getByRole('button', { name, exact: true });
const title = (name: string) => page.getByRole('heading', { name, exact: true });

test('a tool bar that goes hands on the focus: to what had it before, or to the title of the next', async () => {
  ApplicationActions.resetAllData();
  // Both bars come from `lateTools` and are loaded beforehand, so that the focus need not wait for
  // them when their turn comes.
  await Promise.all([FocusToolbar.preload(), SearchSelectionToolbar.preload()]);
  const { camera } = connectRecorder();
  PanelActions.setCamera({ id, slot: 0, camera: camera(1) });
  ApplicationActions.changePage(PageTypes.live);
  render(
    <RendererContextWrapper playbackEngines={[]} onSelectSource={() => null}>
      <PageRouter />
    </RendererContextWrapper>,
  );
  await expect.element(title('Live')).toHaveFocus();

  // This button goes with its bar, so the focus cannot stay there and moves to the new title.
  button('Change Layout').element().focus();
  PanelActions.setSelection({ id, selectionId: PanelSelectionTypes.search, slots: [0] });
  await expect.element(title('Camera Selection')).toHaveFocus();
  // Steps back from the title to the control before it and presses that, which ends the selection.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Enter}');
  await expect.element(title('Live')).toHaveFocus();

  const panel = page.getByRole('button', { name: /^Camera 1/ });
  panel.element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Back')).toBeVisible();
  // Pressing "Back" takes the button itself away; the focus returns to the panel that was opened.
  button('Back').element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(panel).toHaveFocus();
});

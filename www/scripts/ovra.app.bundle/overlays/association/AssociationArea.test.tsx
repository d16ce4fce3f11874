/*
 * Renders a real bar beside the content of a page in a browser and measures where its button ends
 * up against the page's tool bar. The phone and the layout are set up before rendering, because
 * the page is laid out by them.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { BasePage } from '../../common/components/page/BasePage';
import { AssociationArea } from './AssociationArea';
import { AssociationBar } from './AssociationBar';

const { top, left, right } = KZWEB2.overlayPosition;

// The stores outlive a test, so each case starts from reset data.
beforeEach(() => ApplicationActions.resetAllData());

test.each([
  { edge: 'top', position: top },
  { edge: 'left', position: left },
  { edge: 'right', position: right },
])('a bar at the $edge stays clear of a tool bar that lies over the picture', async ({ position }) => {
  startFakePhone();
  PanelActions.setLayout({ id: 'live', layout: new KZWEB2.Layout('ScrollView Layout') });
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1');
  const association = new KZWEB2.Association(server, null, '', [], undefined, undefined, position);
  const bar = (
    <AssociationBar association={association} ref={null}>
      <button type="button">Lock</button>
    </AssociationBar>
  );
  render(
    <div style={{ width: 600, height: 400 }}>
      <BasePage header="Live" groupId="live" focusSlot={0}>
        <AssociationArea bar={bar}>Video</AssociationArea>
      </BasePage>
    </div>,
  );
  // Looks the element up anew on every call, so that polling sees the layout as it settles.
  const boxOf = (role: 'banner' | 'main' | 'button') =>
    page.getByRole(role).element().getBoundingClientRect();
  // The content has to begin at the very top, under the tool bar, or else the next check would
  // prove nothing.
  await expect.poll(() => boxOf('main').top).toBe(0);
  // Zero is enough: the button may touch the lower edge of the tool bar but not reach under it.
  await expect.poll(() => boxOf('button').top - boxOf('banner').bottom).toBeGreaterThanOrEqual(0);
});

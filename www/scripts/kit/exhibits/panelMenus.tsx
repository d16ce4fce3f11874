/*
 * Shows the context menu of a panel, the list of layouts and the button that leads from a device's
 * cameras to the live page. A menu is rendered through an Opener, which hands a close function to
 * its child; Menu passes it on both to ContextMenu and to each item, so that choosing an item
 * dismisses the menu too. On mount, Menu puts a camera into the panel that its items refer to.
 */
import { useEffect } from 'react';
import PanelActions from '../../ovra.app.bundle/actions/PanelActions';
import { PanelGroupLiveButton } from '../../ovra.app.bundle/common/buttons/PanelGroupLiveButton';
import { CameraDetailsItem } from '../../ovra.app.bundle/contextmenu/CameraDetailsItem';
import { CancelItem } from '../../ovra.app.bundle/contextmenu/CancelItem';
import { ClearAllPanelsItem } from '../../ovra.app.bundle/contextmenu/ClearAllPanelsItem';
import { ClearPanelItem } from '../../ovra.app.bundle/contextmenu/ClearPanelItem';
import { ContextMenu } from '../../ovra.app.bundle/contextmenu/ContextMenu';
import { LayoutsList } from '../../ovra.app.bundle/lists/layouts/LayoutsList';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Phone } from '../listSamples';
import { Opener } from '../Opener';
import { Sample } from '../Sample';
import { Samples } from '../Samples';
import { createCamera } from '../sampleSite';

/**
 * Spread into the clear items as their groupId and passed to setCamera as id. Both have to name
 * the same group, or the items would act on other panels than the one that was filled.
 */
const group = { groupId: 'kit-menus' };
const camera = createCamera({ name: 'Container Yard' });

type MenuProps = { title: string; status?: string; onDismiss: () => void };

/**
 * The rest pattern gathers title and, if given, status, so a menu without a status passes no such
 * prop on.
 */
function Menu({ onDismiss, ...texts }: MenuProps) {
  // The items include one that clears this panel, so the camera is set again whenever a Menu
  // mounts, not once for the exhibit.
  useEffect(() => PanelActions.setCamera({ id: group.groupId, camera, slot: 0 }), []);
  return (
    <ContextMenu display {...texts} onDismiss={onDismiss}>
      <CameraDetailsItem camera={camera} onTap={onDismiss} />
      <ClearPanelItem {...group} slot={0} onTap={onDismiss} />
      <ClearAllPanelsItem {...group} onTap={onDismiss} />
      <CancelItem onTap={onDismiss} />
    </ContextMenu>
  );
}

/**
 * The awkward samples vary just the title of the menu: the item for camera details still gets the
 * camera named Container Yard.
 */
const Show = () => (
  <>
    <Samples title="Menu of a panel">
      <Sample name="With a status">
        <Opener>{(close) => <Menu title={camera.name} status="Connected" onDismiss={close} />}</Opener>
      </Sample>
      <AwkwardSamples>
        {(text) => <Opener>{(close) => <Menu title={text} onDismiss={close} />}</Opener>}
      </AwkwardSamples>
    </Samples>
    <Samples title="Layouts of this device">
      <Sample name="None is in use">
        <Phone>
          <LayoutsList id="kit-layouts" selectedItems={[]} onItemTap={() => {}} />
        </Phone>
      </Sample>
    </Samples>
    <Samples title="Below the cameras of a device">
      <Sample name="Takes them to the live page">
        <PanelGroupLiveButton panelGroupId="doorAssociations" />
      </Sample>
    </Samples>
  </>
);

export default { title: 'Panel menus', Show } satisfies Exhibit;

/*
 * Shows pop-up menus, drop-down menus, select fields and duration menus, including in the corners
 * of the window, where there is the least room. A pop-up is drawn by an Opener, whose close
 * function becomes the onDismiss of the menu. A DropdownMenu is given its button as a prop and
 * needs no Opener. Select fields are controlled through ShownSelect, which identifies options by
 * their index.
 */
import { type CSSProperties, useState } from 'react';
import { IconButton } from '../../ovra.app.bundle/common/buttons/IconButton';
import { PanelGroupLiveButton } from '../../ovra.app.bundle/common/buttons/PanelGroupLiveButton';
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { DurationSelectionMenu } from '../../ovra.app.bundle/common/components/DurationSelectionMenu';
import { DropdownMenu } from '../../ovra.app.bundle/common/components/menus/DropdownMenu';
import { MenuItem } from '../../ovra.app.bundle/common/components/menus/MenuItem';
import { Select } from '../../ovra.app.bundle/common/components/menus/Select';
import { SimpleMenu, type SimpleMenuProps } from '../../ovra.app.bundle/common/components/menus/SimpleMenu';
import { SimpleMenuItem } from '../../ovra.app.bundle/common/components/menus/SimpleMenuItem';
import { Icon } from '../../ovra.app.bundle/common/icons/Icon';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { PanelGroupSearchButton } from '../../ovra.app.bundle/panels/PanelGroupSearchButton';
import { AwkwardSamples } from '../AwkwardSamples';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Opener } from '../Opener';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * Used as rows and as options throughout, with the text as React key in the menus, so the names
 * must differ from each other.
 */
const LAYOUTS = ['Single', 'Two by two', 'Three by three', 'Four by four'];
/**
 * Forty rows, from "Camera 1" to "Camera 40", for the samples meant to be longer than the window.
 */
const CAMERAS = Array.from({ length: 40 }, (_, index) => `Camera ${index + 1}`);

/**
 * Children are left out because PopUpMenu makes them from rows; rows is optional and falls back to
 * the layouts.
 */
type PopUpMenuProps = Omit<SimpleMenuProps, 'children'> & { rows?: readonly string[] };

/**
 * Each row gets onDismiss as its tap action, so choosing a row does nothing but close the menu.
 * Automatic adjustment and the label come before the spread, which lets a sample override them.
 */
const PopUpMenu = ({ rows = LAYOUTS, ...menu }: PopUpMenuProps) => (
  <SimpleMenu positionAutoAdjust label="Layout" {...menu}>
    {rows.map((row) => (
      <SimpleMenuItem key={row} onTap={menu.onDismiss}>
        {row}
      </SimpleMenuItem>
    ))}
  </SimpleMenu>
);

/** The same drop-down menu and pop-up menu in the four corners of the window. */
function Corners({ onClose }: { onClose: () => void }) {
  // Each entry pins its block to two edges of the covering area. The key names the corner and goes
  // into the label of the button, as in "Drop-down menu, upper left", so that the four can be told
  // apart without seeing them.
  const corners: Record<string, CSSProperties> = {
    'upper left': { top: 0, left: 0 },
    'upper right': { top: 0, right: 0 },
    'lower left': { bottom: 0, left: 0 },
    'lower right': { bottom: 0, right: 0 },
  };
  // The fixed outer block covers the whole window and is what the absolute corners are measured
  // from; without it they would be placed by some other ancestor. All four pop-ups ask for
  // "top-right", so the corners differ in place and not in the request. The covering block hides
  // the page, so the Back button is needed to leave.
  return (
    <div style={{ position: 'fixed', inset: 0, background: 'var(--surface-page)' }}>
      {Object.entries(corners).map(([name, place]) => (
        <div key={name} style={{ position: 'absolute', ...place }}>
          <DropdownMenu
            button={
              <IconButton label={`Drop-down menu, ${name}`}>
                <Icon icon={Icons.moreOptionsVert} />
              </IconButton>
            }
          >
            {LAYOUTS.map((layout) => (
              <MenuItem key={layout}>{layout}</MenuItem>
            ))}
          </DropdownMenu>
          <Opener name="Pop-up">{(close) => <PopUpMenu position="top-right" onDismiss={close} />}</Opener>
        </div>
      ))}
      <div style={{ position: 'absolute', top: '50%', width: '100%', textAlign: 'center' }}>
        <TextButton onTap={onClose}>Back</TextButton>
      </div>
    </div>
  );
}

/**
 * What is chosen is an index into displays and not a text.
 */
type ShownSelectProps = { label: string; displays: readonly string[]; chosen?: number; disabled?: boolean };

function ShownSelect({ label, displays, chosen = 0, disabled }: ShownSelectProps) {
  // An index that fits no option is allowed: -1 shows a select without a match, and so does the
  // default 0 when displays is empty.
  const [value, setValue] = useState(chosen);
  // The position becomes the key, so chosen={1} means "Two by two" and chosen={25} means "Camera
  // 26". Options with the same text would still have different keys. The order of displays must
  // not change while the field is shown, or the stored index would point to another option.
  const selections = displays.map((display, key) => ({ key, display }));
  return <Select {...{ label, selections, value, disabled }} onChange={setValue} />;
}

/**
 * The two duration buttons share the panelGroupId "kit", so they refer to the same group. One
 * drop-down menu takes its button as a function of isOpen, which lets the text change between Open
 * and Close; the others pass a plain element. The long menu joins the awkward texts and the
 * cameras in one list with the row as key, so no awkward text may equal a camera name.
 */
const Show = () => (
  <>
    <Samples title="Pop-up menu">
      {(['top-left', 'top-right', 'bottom-left', 'bottom-right'] as const).map((position) => (
        <Sample key={position} name={`At the ${position}`}>
          <Opener>{(close) => <PopUpMenu position={position} onDismiss={close} />}</Opener>
        </Sample>
      ))}
      <Sample name="Longer than the window">
        <Opener>{(close) => <PopUpMenu position="top-left" rows={CAMERAS} onDismiss={close} />}</Opener>
      </Sample>
      <Sample name="Awkward texts">
        <Opener>
          {(close) => <PopUpMenu position="top-left" rows={Object.values(awkwardTexts)} onDismiss={close} />}
        </Opener>
      </Sample>
    </Samples>
    <Samples title="Durations">
      <Sample name="Beside the way to the live page, below the cameras of a device">
        <PanelGroupLiveButton panelGroupId="kit" />
        <PanelGroupSearchButton panelGroupId="kit" />
      </Sample>
      <Sample name="Without a row for others">
        <Opener>
          {(close) => <DurationSelectionMenu durations={[1, 90, 3600, 90_000]} onDismiss={close} />}
        </Opener>
      </Sample>
    </Samples>
    <Samples title="Drop-down menu">
      <Sample name="With a title">
        <DropdownMenu title="Bypass for" button={<TextButton>Bypass</TextButton>}>
          <MenuItem>10 minutes</MenuItem>
          <MenuItem>1 hour</MenuItem>
          <MenuItem>Until it is closed</MenuItem>
        </DropdownMenu>
      </Sample>
      <Sample name="A button that knows of its menu">
        <DropdownMenu button={(isOpen) => <TextButton>{isOpen ? 'Close' : 'Open'}</TextButton>}>
          <MenuItem>One row</MenuItem>
        </DropdownMenu>
      </Sample>
      <Sample name="Longer than the window, awkward texts">
        <DropdownMenu title={awkwardTexts.long} button={<TextButton>Cameras</TextButton>}>
          {[...Object.values(awkwardTexts), ...CAMERAS].map((row) => (
            <MenuItem key={row}>{row}</MenuItem>
          ))}
        </DropdownMenu>
      </Sample>
      <Sample name="Disabled">
        <DropdownMenu disabled button={<TextButton>Bypass</TextButton>}>
          <MenuItem>Nobody sees this</MenuItem>
        </DropdownMenu>
      </Sample>
    </Samples>
    <Samples title="Select field">
      <Sample name="Chosen">
        <ShownSelect label="Layout" displays={LAYOUTS} chosen={1} />
      </Sample>
      <Sample name="Forty options">
        <ShownSelect label="Camera" displays={CAMERAS} chosen={25} />
      </Sample>
      <Sample name="No option fits">
        <ShownSelect label="Layout" displays={LAYOUTS} chosen={-1} />
      </Sample>
      <Sample name="No options">
        <ShownSelect label="Layout" displays={[]} />
      </Sample>
      <Sample name="Disabled">
        <ShownSelect label="Layout" displays={LAYOUTS} disabled />
      </Sample>
      <AwkwardSamples>{(text) => <ShownSelect label={text} displays={[text, ...LAYOUTS]} />}</AwkwardSamples>
    </Samples>
    <Samples title="In the corners of the window">
      <Sample name="All kinds">
        <Opener>{(close) => <Corners onClose={close} />}</Opener>
      </Sample>
    </Samples>
  </>
);

export default { title: 'Menus', Show } satisfies Exhibit;

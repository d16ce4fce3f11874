/*
 * Shows the tool bar with its usual sets of buttons, in little room and with awkward titles. The
 * sets are arrays built once and handed to several bars, so the same items can be compared at full
 * and at narrow width. Only the switch item and whatever the bars keep themselves have state; the
 * rest is fixed.
 */
import { type ReactNode, useState } from 'react';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { BackButton } from '../../ovra.app.bundle/header/BackButton';
import { CancelButton } from '../../ovra.app.bundle/header/CancelButton';
import { DeleteButton } from '../../ovra.app.bundle/header/DeleteButton';
import { MenuButton } from '../../ovra.app.bundle/header/MenuButton';
import { SaveButton } from '../../ovra.app.bundle/header/SaveButton';
import { SettingsToolbar } from '../../ovra.app.bundle/header/SettingsToolbar';
import { Toolbar } from '../../ovra.app.bundle/header/Toolbar';
import { ToolbarItem, type ToolbarItemProps } from '../../ovra.app.bundle/header/ToolbarItem';
import { AwkwardSamples } from '../AwkwardSamples';
import { awkwardTexts } from '../awkwardTexts';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * Items are passed as arrays, so each needs a key. Sharing one element among many bars is fine,
 * because an element only describes what to draw and every place it is drawn has its own state.
 */
const menu = [<MenuButton key="menu" />];

/** An item that is switched on and off. */
function Switch({ onTap, ...others }: ToolbarItemProps) {
  // The item starts switched on. The other props are spread before active and onTap, so the state
  // held here wins over an active that a caller passes.
  const [active, setActive] = useState(true);
  return (
    <ToolbarItem
      {...others}
      active={active}
      onTap={(event) => {
        // The caller's handler is still told of the tap, after the switch has been turned. It is
        // optional, and the PTZ item below passes none.
        setActive(!active);
        onTap?.(event);
      }}
    />
  );
}

/**
 * Six entries draw five items: the null is an empty place, as a condition that does not hold would
 * leave. Code that walks through the items must allow for an entry without key or props.
 */
const focusItems: readonly ReactNode[] = [
  <Switch key="ptz" icon={Icons.ptz} title="Enable PTZ" />,
  <ToolbarItem key="presets" icon={Icons.ptzPresets} title="PTZ Presets" disabled />,
  <ToolbarItem key="share" icon={Icons.share} title="Share Frame" />,
  null,
  <ToolbarItem key="push" icon={Icons.videoPush} title="Video Push" />,
  <ToolbarItem key="settings" icon={Icons.cameraSettings} title="Camera Settings" />,
];

const liveItems = [
  <ToolbarItem key="layouts" icon={Icons.layouts} title="Layouts" />,
  <ToolbarItem key="search" icon={Icons.search} title="Search" badged />,
];

/**
 * The fixed 240 pixels force the bar to decide what gives way. With focusItems, five items compete
 * with the menu button and the title; with liveItems only two do, and the longer title has to
 * yield.
 */
const narrow = (content: ReactNode) => <div style={{ width: 240 }}>{content}</div>;

/**
 * The same arrays return under several headings, so a change to focusItems alters the focus
 * sample, the narrow one and the one from right to left at once. In that last one the direction
 * comes from the element around the bar, not from a prop.
 */
const Show = () => (
  <>
    <Samples title="Tool bar">
      <Sample name="Items and title" wide on="bar">
        <Toolbar left={menu} right={liveItems} title="Live" />
      </Sample>
      <Sample name="A switched-on item, and a disabled one" wide on="bar">
        <Toolbar left={menu} right={focusItems} title="Live" />
      </Sample>
      <Sample name="One panel in focus" wide on="bar">
        <Toolbar focus left={[<CancelButton key="exit" />]} right={focusItems} />
      </Sample>
      <Sample name="Settings" wide on="bar">
        <SettingsToolbar />
      </Sample>
      <Sample name="Editing" wide on="bar">
        <Toolbar
          left={[<BackButton key="back" />]}
          right={[<DeleteButton key="delete" />, <SaveButton key="save" disabled />]}
          title="Northgate"
        />
      </Sample>
    </Samples>
    <Samples title="Little room">
      <Sample name="The last items go into a menu">
        {narrow(<Toolbar left={menu} right={focusItems} title="Live" />)}
      </Sample>
      <Sample name="A title that gives way">
        {narrow(<Toolbar left={menu} right={liveItems} title="Camera Settings" />)}
      </Sample>
      <Sample name="From right to left">
        <div dir="rtl">
          {narrow(<Toolbar left={menu} right={focusItems} title={awkwardTexts.rightToLeft} />)}
        </div>
      </Sample>
    </Samples>
    <Samples title="Awkward titles">
      <AwkwardSamples wide on="bar">
        {(text) => <Toolbar left={menu} right={liveItems} title={text} />}
      </AwkwardSamples>
    </Samples>
  </>
);

export default { title: 'Tool bar', Show } satisfies Exhibit;

/*
 * Shows long and nested lists, what stands in for rows when there are none, the filter box, the
 * button menu and the bar at the foot of a page. The list data is made once when the module loads
 * and shared: the flat list, the selection list and the tree all draw on CAMERAS. Each list gets
 * an id of its own.
 */
import { range } from 'es-toolkit';
import { useState } from 'react';
import ServerActions from '../../ovra.app.bundle/actions/ServerActions';
import { AppBar } from '../../ovra.app.bundle/common/appbar/AppBar';
import { AppBarItem } from '../../ovra.app.bundle/common/appbar/AppBarItem';
import { Icons } from '../../ovra.app.bundle/common/icons/Icons';
import { ButtonMenu } from '../../ovra.app.bundle/common/list/ButtonMenu';
import { DefaultEmptyList } from '../../ovra.app.bundle/common/list/DefaultEmptyList';
import { FilterBox } from '../../ovra.app.bundle/common/list/FilterBox';
import { LoadingItems, MissingItems, NoItems } from '../../ovra.app.bundle/common/list/NoItems';
import { ListItems } from '../../ovra.app.bundle/libs/ListTypes';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { FilteredList, type Item, nameOf, Phone } from '../listSamples';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * Indexes run from 0 to 4999. The other lists take slices, which copy the array but share the
 * items, so an item must not be changed in place.
 */
const CAMERAS = range(5000).map((index): Item => ({ name: nameOf(index) }));

const nest = (depth: number, name: string): Item => ({
  name,
  children:
    depth === 0
      ? CAMERAS.slice(0, 3).map((camera) => ({ name: `${name}, ${camera.name}` }))
      : [1, 2].map((number) => nest(depth - 1, `${name}.${number}`)),
});
/**
 * Two deep branches beside one wide group, so that depth and length are tried in the same list.
 */
const TREE = [
  nest(3, 'Folder 1'),
  nest(3, 'Folder 2'),
  { name: 'All cameras', children: CAMERAS.slice(0, 1000) },
];

function FilterSample({ text: given = '' }: { text?: string }) {
  // Seeded from the prop, which is renamed to given so that the state can be called text. The
  // filter text goes no further than the box, as there is no list beside it.
  const [text, setText] = useState(given);
  return <FilterBox text={text} onChange={setText} />;
}

/**
 * The const assertion keeps the three literal values; as plain strings they would be too wide a
 * type for a set of named positions.
 */
const positions = ['left', 'center', 'right'] as const;

/**
 * The sample without recorders passes ServerActions.fetchCameras as a function, without calling
 * it, and leaves it to NoItems to choose its message. In the bars, an item without onTap is shown
 * disabled, while the others get an empty action.
 */
const Show = () => (
  <>
    <Samples title="Usual lists">
      <Sample name="5,000 rows">
        <Phone>
          <FilteredList id="kit-cameras" items={CAMERAS} />
        </Phone>
      </Sample>
      <Sample name="Five deep, and a group of 1,000: a filter text opens all">
        <Phone>
          <FilteredList id="kit-tree" items={TREE} />
        </Phone>
      </Sample>
      <Sample name="Above a bar">
        <Phone
          footer={
            <AppBar primaryIcon={Icons.checkmark} primaryLabel="Apply">
              <AppBarItem icon={Icons.restore} label="Revert" onTap={() => {}} />
              <AppBarItem icon={Icons.clearAll} label="Clear all" disabled />
            </AppBar>
          }
        >
          <FilteredList id="kit-selection" items={CAMERAS.slice(0, 20)} />
        </Phone>
      </Sample>
    </Samples>
    <Samples title="In place of the rows">
      <Sample name="Nothing there">
        <DefaultEmptyList />
      </Sample>
      <Sample name="Loading">
        <LoadingItems />
      </Sample>
      <Sample name="Failed">
        <MissingItems state="failed" names={['Recorder 1', 'Harbour Yard']} />
      </Sample>
      <Sample name="Not connected">
        <MissingItems state="gone" names={['Recorder 1', 'Harbour Yard']} />
      </Sample>
      <Sample name="What is true now: no recorder is in use">
        <NoItems call={ServerActions.fetchCameras} total={0} header="No available Cameras" />
      </Sample>
    </Samples>
    <Samples title="Filter box">
      <Sample name="Empty">
        <FilterSample />
      </Sample>
      <AwkwardSamples>{(text) => <FilterSample text={text} />}</AwkwardSamples>
    </Samples>
    <Samples title="Menu">
      <Sample name="Disabled">
        <ButtonMenu id="kit-menu" options={[ListItems.all]} text="Viewing: {0}" disabled />
      </Sample>
      <AwkwardSamples>
        {(display) => <ButtonMenu id="kit-menu" options={[{ key: 'site', display }]} text="Viewing: {0}" />}
      </AwkwardSamples>
    </Samples>
    <Samples title="Bar at the foot of a page">
      {positions.map((position) => (
        <Sample key={position} name={`Main button: ${position}`}>
          <AppBar primaryIcon={Icons.checkmark} primaryLabel="Apply" primaryPosition={position}>
            <AppBarItem icon={Icons.clearAll} label="Clear all" onTap={() => {}} />
          </AppBar>
        </Sample>
      ))}
      <Sample name="Main button: disabled">
        <AppBar primaryIcon={Icons.checkmark} primaryLabel="Apply" primaryDisabled />
      </Sample>
    </Samples>
  </>
);

export default { title: 'Lists', Show } satisfies Exhibit;

/*
 * Shows the rows that settings pages are built of: working, disabled, without a value, marked as
 * current and with awkward texts. SettingsPage holds its values in one state object; a row that
 * can be edited takes its value from there and reports a new one through change, which merges it
 * and renders the page again. The enabled and the disabled page each have a state of their own, so
 * editing one leaves the other alone. The remaining samples get fixed props, and their handlers,
 * where they have one, do nothing.
 */
import { useState } from 'react';
import { PageSection } from '../../ovra.app.bundle/common/pageSections/PageSection';
import { PageSectionEditableItem } from '../../ovra.app.bundle/common/pageSections/PageSectionEditableItem';
import { PageSectionItem } from '../../ovra.app.bundle/common/pageSections/PageSectionItem';
import { PageSectionMultiSelectItem } from '../../ovra.app.bundle/common/pageSections/PageSectionMultiSelectItem';
import { PageSectionPageLinkItem } from '../../ovra.app.bundle/common/pageSections/PageSectionPageLinkItem';
import { PageSectionSelectItem } from '../../ovra.app.bundle/common/pageSections/PageSectionSelectItem';
import { PageSectionSliderItem } from '../../ovra.app.bundle/common/pageSections/PageSectionSliderItem';
import { PageSectionTextInputItem } from '../../ovra.app.bundle/common/pageSections/PageSectionTextInputItem';
import { PageSectionToggleItem } from '../../ovra.app.bundle/common/pageSections/PageSectionToggleItem';
import { PageSectionUrlItem } from '../../ovra.app.bundle/common/pageSections/PageSectionUrlItem';
import { PageTypes } from '../../ovra.app.bundle/libs/PageTypes';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

/**
 * The state holds a key, not the display text. The initial 'playing' has to be one of these keys;
 * the value 'sometimes', which a sample further down passes, is none of them.
 */
const SLEEP = [
  { key: 'never', display: 'Never' },
  { key: 'playing', display: 'When playing video' },
  { key: 'always', display: 'Always' },
];
/**
 * The second argument of map is the index, and it becomes the key: Name is 0, Date 1, Time 2 and
 * Time Zone 3. Selections are stored as these numbers, so putting the texts in another order
 * changes what a stored selection means.
 */
const TEMPLATES = ['Name', 'Date', 'Time', 'Time Zone'].map((display, key) => ({ key, display }));

/** A whole page, whose rows all work. */
function SettingsPage({ disabled = false }) {
  // The types of the settings are inferred from these values: sleep is any string and templates
  // any list of numbers, so the compiler won't notice a key that SLEEP or TEMPLATES lacks. As it
  // stands, the page opens with "When playing video" and with the templates Name and Time.
  const [settings, setSettings] = useState({
    whatsNew: true,
    updates: false,
    disconnect: true,
    sleep: 'playing',
    speed: 50,
    name: 'Loading Dock',
    templates: [0, 2],
  });
  // A row passes only the field it edits: change({ speed: 60 }) keeps the other six. The new
  // object is built on the settings of the current render, so fields that have to change together
  // belong in one call. Lists are replaced whole, not merged, which is why the template row hands
  // over its complete selection.
  const change = (changed: Partial<typeof settings>) => setSettings({ ...settings, ...changed });
  // Filtering the options, instead of looking up each selected key, keeps the order of TEMPLATES:
  // both [0, 2] and [2, 0] give "Name, Time". A key without a template is dropped, and with
  // nothing selected the list is empty.
  const chosen = TEMPLATES.filter(({ key }) => settings.templates.includes(key));
  // The toggles flip the value of the current render and take nothing from the row, whereas the
  // other editable rows hand their new value to onChange. The slider sets a minimum of 1 and
  // leaves the maximum to the row; formatLabel turns 50 into "50%". Under "Information" the
  // disabled prop isn't used, so those rows are the same in both samples.
  return (
    <div>
      <PageSection header="System Alerts">
        <PageSectionToggleItem
          name="What's New"
          active={settings.whatsNew}
          disabled={disabled}
          onToggle={() => change({ whatsNew: !settings.whatsNew })}
        />
        <PageSectionToggleItem
          name="Web Service Updates"
          active={settings.updates}
          disabled={disabled}
          onToggle={() => change({ updates: !settings.updates })}
        />
      </PageSection>
      <PageSection header="Inactivity Timeout">
        <PageSectionToggleItem
          name="Disconnect Live Streams"
          active={settings.disconnect}
          disabled={disabled}
          onToggle={() => change({ disconnect: !settings.disconnect })}
        >
          Disconnect live streams after the inactivity duration has elapsed.
        </PageSectionToggleItem>
        <PageSectionSelectItem
          name="Prevent Sleep"
          options={SLEEP}
          value={settings.sleep}
          disabled={disabled}
          onChange={(sleep) => change({ sleep })}
        />
      </PageSection>
      <PageSection header="Camera">
        <PageSectionTextInputItem
          name="Name"
          type="text"
          dialogTitle="Edit Camera Name"
          placeholder="Tap to name the camera."
          value={settings.name}
          disabled={disabled}
          onChange={(name) => change({ name })}
        />
        <PageSectionSliderItem
          name="PTZ Control Speed"
          min={1}
          value={settings.speed}
          formatLabel={(speed) => `${speed}%`}
          disabled={disabled}
          onChange={(speed) => change({ speed })}
        />
        <PageSectionMultiSelectItem
          name="Template"
          options={TEMPLATES}
          selectedOptions={settings.templates}
          displayValue={chosen.map(({ display }) => display).join(', ')}
          placeholder="Customize on-screen text display."
          disabled={disabled}
          onChange={(templates) => change({ templates })}
        />
        <PageSectionPageLinkItem
          name="Display Settings"
          page={PageTypes.cameraDetailsDisplay}
          disabled={disabled}
        />
      </PageSection>
      <PageSection header="Information">
        <PageSectionItem name="Connection Status" disabled>
          Connected
        </PageSectionItem>
        <PageSectionItem name="Server Version" disabled>
          24.8.1.0
        </PageSectionItem>
        <PageSectionUrlItem name="Documentation" url="https://docs.brinmoor.example" />
      </PageSection>
    </div>
  );
}

/**
 * Awkward texts are cut to 200 characters for the section header and the toggle, but reach the
 * editable row and the select row in full: a text of 350 characters appears there with all 350.
 * Shorter texts pass through slice unchanged. The select row there has the number 1 as its key,
 * where SLEEP has strings, and its value has to be of the same type to match.
 */
const Show = () => (
  <>
    <Samples title="A page of settings">
      <Sample name="Enabled">
        <SettingsPage />
      </Sample>
      <Sample name="Disabled">
        <SettingsPage disabled />
      </Sample>
    </Samples>
    <Samples title="Without a value">
      <Sample name="Placeholders, and a choice that is gone">
        <PageSection>
          <PageSectionSelectItem name="Prevent Sleep" options={SLEEP} placeholder="Tap to choose." />
          <PageSectionSelectItem name="Prevent Sleep" options={SLEEP} value="sometimes" />
          <PageSectionTextInputItem name="Name" type="text" placeholder="Tap to name the camera." />
          <PageSectionMultiSelectItem name="Template" options={TEMPLATES} />
        </PageSection>
      </Sample>
    </Samples>
    <Samples title="Beside a page">
      <Sample name="The second row has opened it">
        <PageSection>
          <PageSectionItem name="Camera Settings" onTap={() => {}}>
            Overlays, Quality, and Thumbnails
          </PageSectionItem>
          <PageSectionItem name="System" isCurrent onTap={() => {}}>
            Alerts, Inactivity Timeout
          </PageSectionItem>
        </PageSection>
      </Sample>
    </Samples>
    <Samples title="Awkward texts">
      <AwkwardSamples>
        {(text) => (
          <PageSection header={text.slice(0, 200)}>
            <PageSectionToggleItem name={text.slice(0, 200)} active onToggle={() => {}}>
              {text.slice(0, 200)}
            </PageSectionToggleItem>
            <PageSectionEditableItem name={text} value={text} onTap={() => {}}>
              {text}
            </PageSectionEditableItem>
            <PageSectionSelectItem name={text} options={[{ key: 1, display: text }]} value={1} />
          </PageSection>
        )}
      </AwkwardSamples>
    </Samples>
  </>
);

export default { title: 'Page sections', Show } satisfies Exhibit;

/*
 * Shows Card with buttons, without any, and with each awkward text as title, button and body at
 * once. No state is held: the actions are noop, so a tap changes nothing, and the button that
 * stands for the disabled one is "Update", which is given no action.
 */
import { noop } from 'es-toolkit';
import { Card } from '../../ovra.app.bundle/common/card/Card';
import { AwkwardSamples } from '../AwkwardSamples';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

const Show = () => (
  <Samples title="Card">
    <Sample name="With buttons, one of them disabled">
      <Card
        title="Connection Errors"
        buttons={[{ text: 'Dismiss', action: noop }, { text: 'Configure', action: noop }, { text: 'Update' }]}
      >
        North Gate: an error occurred while fetching cameras.
      </Card>
    </Sample>
    <Sample name="Without buttons">
      <Card title="There are no alerts at this time.">An indicator will be shown in the menu.</Card>
    </Sample>
    <AwkwardSamples>
      {(text) => (
        <Card title={text} buttons={[{ text, action: noop }]}>
          {text}
        </Card>
      )}
    </AwkwardSamples>
  </Samples>
);

export default { title: 'Cards', Show } satisfies Exhibit;

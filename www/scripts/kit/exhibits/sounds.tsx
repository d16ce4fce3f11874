/*
 * Draws one button for each entry of SystemSounds, so a new sound appears without a change here.
 * The entry's value serves both as the visible name and as what is played.
 */
import { TextButton } from '../../ovra.app.bundle/common/buttons/TextButton';
import { playSystemSound, SystemSounds } from '../../ovra.app.bundle/libs/audio/SystemSound';
import type { Exhibit } from '../Exhibit';
import { Sample } from '../Sample';
import { Samples } from '../Samples';

const Show = () => (
  <Samples title="Events">
    {Object.entries(SystemSounds).map(([name, sound]) => (
      <Sample key={name} name={sound}>
        <TextButton onTap={() => playSystemSound(sound)}>Play</TextButton>
      </Sample>
    ))}
  </Samples>
);

export default { title: 'Sounds', Show } satisfies Exhibit;

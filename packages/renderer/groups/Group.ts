import type { Source } from '../Source';

/** `legacy` is recorded video of an older web service, whose search moves by itself. */
export type GroupKind = 'live' | 'recorded' | 'legacy';

/** A player, as its group sees it. */
export type Member = {
  onGroupChange(): void;
  /** Milliseconds between the frames of what it plays; none while it has nothing to play. */
  getFrameInterval(): number | undefined;
  /** What it plays, or would play where nothing is recorded now. */
  getSource(): Source | undefined;
  /** There is hope again: whatever has failed may be tried now. */
  tryAgain(): void;
};

/** What the players of a group follow: one speed, one playback time. */
export abstract class Group {
  abstract readonly kind: GroupKind;
  /** Whether the web service is still fetching the frames of the recording that is played. */
  isRetrieving = false;
  protected readonly members = new Set<Member>();

  /** How fast the players are to play now. */
  abstract get speed(): number;

  /** Another number after every seek or step; none while there is nothing to show. */
  abstract get position(): number | undefined;

  /** The playback time, in whole milliseconds since 1970. */
  abstract now(): number;

  /** Takes a player in until the returned function is called. */
  join(member: Member): () => void {
    this.members.add(member);
    return () => this.members.delete(member);
  }

  /** What all players play. */
  listSources(): readonly Source[] {
    return [...this.members].flatMap((member) => member.getSource() ?? []);
  }

  /** A player has shown a frame. */
  noteFrame(_member: Member): void {}

  /** A player's next frame can't be had yet, and would be left out if the time ran on. */
  noteMissing(_member: Member): void {}

  /** A player has no frame to show for now, and none is missing. */
  noteNoFrame(_member: Member): void {}

  protected tellMembers(): void {
    for (const member of this.members) member.onGroupChange();
  }
}

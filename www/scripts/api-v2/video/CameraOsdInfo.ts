import * as fonts from '../head/fonts';

/** The text that a recorder writes into a camera's picture, and how it looks. */
export class CameraOsdInfo {
  constructor(
    public position: number = fonts.osdPosition.none,
    public name = false,
    public time = false,
    public date = false,
    public timezone = false,
    public font = 'Sans',
    public fontSize = 10,
    public fontColor: number = fonts.fontColor.white,
    public fontStyle: number = fonts.fontStyle.normal,
    public fontFamily: number = fonts.fontFamily.defaultFont,
    public fontWeight: number = fonts.fontWeight.light,
    public backgroundEnabled = false,
    public backgroundColor: number = fonts.fontColor.black,
    public backgroundAlpha = 0,
  ) {}

  /** What the text holds, as the web service takes it: the bits of `osdDisplay` in one number. */
  getDisplayBitmask(): number {
    const { name, time, date, timezone } = fonts.osdDisplay;
    return (
      (this.name ? name : 0) |
      (this.time ? time : 0) |
      (this.date ? date : 0) |
      (this.timezone ? timezone : 0)
    );
  }
}

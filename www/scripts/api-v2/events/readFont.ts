import { FontInfo } from '../head/fonts';

export type FontReply = {
  fontName?: string;
  fontSize?: number;
  fontStyle?: number;
  fontColor?: number;
  fontFamily?: number;
  fontWeight?: number;
  underline?: boolean;
};

export function readFont(reply: FontReply): FontInfo {
  const { fontName, fontSize, fontStyle, fontColor, fontFamily, fontWeight, underline } = reply;
  return new FontInfo(fontName, fontSize, fontStyle, fontColor, fontFamily, fontWeight, underline);
}

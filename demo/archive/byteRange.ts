import type { Answer } from '../steering';

/** A file, or the part of it that a `Range` header asks for. Several ranges at once get all of it. */
export function byteRange(
  file: Buffer,
  range: string | undefined,
  ownHeaders: Record<string, string>,
): Answer {
  const part = (start: number, end: number) => ({
    body: file.subarray(start, end),
    headers: { ...ownHeaders, 'Accept-Ranges': 'bytes', 'Content-Length': `${end - start}` },
  });
  const [, first, last] = range?.match(/^bytes=(\d*)-(\d*)$/) ?? [];
  if (!first && !last) return part(0, file.length);

  // Without a first byte, the other number counts from the end.
  const start = first ? Number(first) : Math.max(0, file.length - Number(last));
  const end = first && last ? Math.min(file.length, Number(last) + 1) : file.length;
  if (start >= end) return { status: 416, headers: { 'Content-Range': `bytes */${file.length}` } };
  const { body, headers } = part(start, end);
  return {
    status: 206,
    body,
    headers: { ...headers, 'Content-Range': `bytes ${start}-${end - 1}/${file.length}` },
  };
}

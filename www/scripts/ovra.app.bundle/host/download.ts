/** Milliseconds for which a browser can still read a download that has begun. */
const LIFETIME = 60_000;

/** Hands a file to the user where there is no share sheet. */
export function download(content: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), LIFETIME);
}

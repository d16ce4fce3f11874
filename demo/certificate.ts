import { generateKeyPairSync, randomBytes, sign } from 'node:crypto';

/** What a server needs to speak HTTPS. */
export type Certificate = { key: string; cert: string };

/** One value of the binary form in which certificates are written: its kind, its length, its content. */
function encode(kind: number, ...parts: readonly Buffer[]): Buffer {
  const content = Buffer.concat(parts);
  return Buffer.concat([Buffer.from([kind, ...encodeLength(content.length)]), content]);
}

/** Browsers insist on the shortest form. */
function encodeLength(length: number): number[] {
  if (length < 0x80) return [length];
  return length < 0x100 ? [0x81, length] : [0x82, length >> 8, length & 0xff];
}

const sequence = (...parts: readonly Buffer[]) => encode(0x30, ...parts);
const identifier = (hex: string) => encode(0x06, Buffer.from(hex, 'hex'));
const text = (value: string) => encode(0x0c, Buffer.from(value));
const time = (year: number) => encode(0x17, Buffer.from(`${year % 100}0101000000Z`));

const ECDSA_WITH_SHA256 = '2a8648ce3d040302';
const COMMON_NAME = '550403';

/** Makes a certificate that nobody vouches for: clients have to be told to accept it. */
export function createCertificate(commonName = 'Demo web service'): Certificate {
  const { privateKey, publicKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
  const algorithm = sequence(identifier(ECDSA_WITH_SHA256));
  const name = sequence(encode(0x31, sequence(identifier(COMMON_NAME), text(commonName))));
  const year = new Date().getFullYear();
  const content = sequence(
    encode(0x02, Buffer.from([1]), randomBytes(8)), // the serial number, which begins with 1 to be positive
    algorithm,
    name,
    sequence(time(year - 1), time(year + 2)),
    name,
    publicKey.export({ type: 'spki', format: 'der' }),
  );
  const signature = encode(0x03, Buffer.from([0]), sign('sha256', content, privateKey));
  const base64 = sequence(content, algorithm, signature).toString('base64');
  return {
    key: privateKey.export({ type: 'pkcs8', format: 'pem' }).toString(),
    cert: `-----BEGIN CERTIFICATE-----\n${base64}\n-----END CERTIFICATE-----\n`,
  };
}

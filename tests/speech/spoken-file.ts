import { writeFileSync } from 'node:fs';

const rate = 16_000;

/** A second of silence, a voice for one and a half, then silence again: enough for a phrase to end. */
export function writeSpokenFile(path: string): void {
  const seconds = 9;
  const samples = Int16Array.from({ length: rate * seconds }, (_, index) => {
    const second = index / rate;
    return second > 1 && second < 2.5 ? 12_000 * Math.sin(2 * Math.PI * 400 * second) : 0;
  });
  const header = Buffer.alloc(44);
  header.write('RIFF', 0);
  header.writeUInt32LE(36 + samples.byteLength, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate * 2, 28);
  header.writeUInt16LE(2, 32);
  header.writeUInt16LE(16, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.byteLength, 40);
  writeFileSync(path, Buffer.concat([header, Buffer.from(samples.buffer)]));
}

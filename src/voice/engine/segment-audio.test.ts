import { expect, test } from 'vitest';
import { mixToMono, resampleTo16k } from './segment-audio';

test('a stereo recording of 48,000 a second becomes every third mean', () => {
  const left = Float32Array.from({ length: 48_000 }, (_, index) => index % 7);
  const right = Float32Array.from({ length: 48_000 }, (_, index) => index % 3);
  const samples = resampleTo16k(mixToMono([left, right]), 48_000);
  expect(samples).toHaveLength(16_000);
  expect([...samples.slice(0, 4)]).toEqual([0, 3, 6, 9].map((index) => ((index % 7) + (index % 3)) / 2));
});

test('between two samples lies the line between them', () => {
  const samples = resampleTo16k(
    Float32Array.from({ length: 44_100 }, (_, index) => index / 100),
    44_100,
  );
  expect(samples).toHaveLength(16_000);
  expect(samples[10]).toBeCloseTo((10 * 44_100) / 16_000 / 100, 4);
});

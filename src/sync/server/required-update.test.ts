import { expect, test } from 'vitest';
import {
  parseAppVersionPayload,
  RequiredAppUpdateError,
  requiredUpdateMessageRu,
  throwIfUpdateRequired,
} from './required-update';

const record = { versionCode: 151, minSupportedAppVersionCode: 150 };

test('a record is cut to what the screens can show', () => {
  const notes = Array.from({ length: 60 }, (_, index) => (index < 5 ? index : 'x'.repeat(2500)));
  const parsed = parseAppVersionPayload({
    ...record,
    downloadUrl: 'https://packages.example.com/app.apk?token=1',
    releaseTitle: 'y'.repeat(600),
    releaseNotes: notes,
    message: 'z'.repeat(2500),
  });
  expect(parsed).toMatchObject({ ...record, downloadUrl: null });
  expect(parsed?.releaseNotes).toEqual(Array(50).fill('x'.repeat(2000)));
  expect(parsed?.releaseTitle).toHaveLength(500);
  expect(parsed?.message).toHaveLength(2000);
});

test.each([
  null,
  [],
  'text',
  { ...record, versionCode: 0 },
  { ...record, versionCode: '151' },
  { ...record, minSupportedAppVersionCode: -1 },
  { versionCode: 151 },
])('%j is no record', (value) => {
  expect(parseAppVersionPayload(value)).toBeNull();
});

test('a 426 answer with a record stops the caller, every other answer stays readable', async () => {
  const refusal = await throwIfUpdateRequired(Response.json(record, { status: 426 })).catch((error) => error);
  expect(refusal).toBeInstanceOf(RequiredAppUpdateError);
  expect(refusal).toMatchObject({ message: requiredUpdateMessageRu, payload: record });

  await throwIfUpdateRequired(new Response('<html>', { status: 426 }));
  const other = Response.json(record, { status: 409 });
  await throwIfUpdateRequired(other);
  expect(await other.json()).toEqual(record);
});

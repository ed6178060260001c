import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { revokePhotoUrls } from '../../platform/photo-urls';
import { posDatabase } from '../../store/database';
import { testId } from '../../store/test-device';
import { closeDevice, openDevice } from '../../sync/test-modes';
import { answerRequests, type SentRequest } from '../../sync/test-network';
import { pullPage, pushedIds, refusal } from '../../sync/test-server';
import { createCustomer } from '../editing/create-customer';
import { loadCustomerPhotoUrl } from './load-photo';
import { photoErrorKindOf } from './photo-errors';
import { uploadCustomerPhoto } from './photo-requests';
import { resizeCustomerPhoto } from './resize-photo';

const jpeg = new Blob(['photo'], { type: 'image/jpeg' });
const photoId = testId(77);
const unknownCustomer = () => refusal(404, 'customer-not-found');

beforeEach(() => openDevice('owner'));
afterEach(() => {
  revokePhotoUrls();
  closeDevice();
});

/** Lets time pass on the fake clock, and the database keep up with it, as slow as the machine may be. */
async function passUntil(isOver: () => boolean) {
  for (let step = 0; step < 2_000 && !isOver(); step += 1) {
    await vi.advanceTimersByTimeAsync(250);
    for (let read = 0; read < 4; read += 1) await posDatabase.syncMutations.count();
  }
}

function fakeClock() {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: Date.now() });
}

const uploadsIn = (sent: readonly SentRequest[]) => sent.filter(({ method }) => method === 'PUT').length;

test('a seller whose customer has a photo by now gets to see it at once', async () => {
  const sent = answerRequests(({ method }) => (method === 'PUT' ? refusal(403) : Response.json(pullPage())));
  await expect(uploadCustomerPhoto(testId(31), jpeg)).rejects.toThrow('forbidden');
  await expect.poll(() => sent.map(({ path }) => path)).toContain('/api/sync/pull');
});

test('the photo of a new customer waits until he has reached the server, however slow the line is', async () => {
  fakeClock();
  let isKnown = false;
  const sent = answerRequests(async (request) => {
    if (request.path.startsWith('/api/sync/pull')) return Response.json(pullPage());
    if (request.method === 'PUT') return isKnown ? Response.json({ photoId }) : unknownCustomer();
    if (request.path !== '/api/sync/push') return new Response(null, { status: 404 });
    await new Promise((done) => setTimeout(done, 14_000));
    isKnown = true;
    const results = pushedIds(request).map((commandId) => ({
      commandId,
      status: 'applied',
      errorCode: null,
      errorMessage: null,
    }));
    return Response.json({ results, latestCursor: 9 });
  });
  const customerId = await createCustomer({ name: 'Али' });
  let outcome = '';
  uploadCustomerPhoto(customerId, jpeg).then(
    (id) => {
      outcome = id;
    },
    (error) => {
      outcome = photoErrorKindOf(error);
    },
  );
  await passUntil(() => outcome !== '');
  expect(outcome).toBe(photoId);
  expect(uploadsIn(sent)).toBe(2);
});

test.each([
  {
    name: 'an unknown customer is tried four times',
    answer: unknownCustomer,
    kind: 'not-synced',
    uploads: 4,
  },
  { name: 'any other 404 is final', answer: () => refusal(404), kind: 'failed', uploads: 1 },
  { name: 'a photo that is too large', answer: () => refusal(413), kind: 'invalid', uploads: 1 },
  { name: 'a seller who may not replace it', answer: () => refusal(403), kind: 'forbidden', uploads: 1 },
  {
    name: 'an answer without an id',
    answer: () => Response.json({ photoId: 'x' }),
    kind: 'failed',
    uploads: 1,
  },
  { name: 'no connection', answer: () => Promise.reject(new TypeError()), kind: 'offline', uploads: 1 },
])('$name: $kind', async ({ answer, kind, uploads }) => {
  fakeClock();
  const sent = answerRequests((request) => (request.method === 'PUT' ? answer() : Response.json(pullPage())));
  let outcome = '';
  uploadCustomerPhoto(testId(31), jpeg).catch((error) => {
    outcome = photoErrorKindOf(error);
  });
  await passUntil(() => outcome !== '');
  expect([outcome, uploadsIn(sent)]).toEqual([kind, uploads]);
});

test('photos are downloaded three at a time, each once, and a missing one is not asked for again', async () => {
  const open: (() => void)[] = [];
  const isDownload = ({ path }: SentRequest) => path.includes('/photos/');
  const sent = answerRequests(async (request) => {
    // The sync that an upload before this asked for.
    if (!isDownload(request)) return Response.json(pullPage());
    const { path } = request;
    await new Promise<void>((done) => open.push(done));
    return path.endsWith(testId(85)) ? new Response(null, { status: 404 }) : new Response(jpeg);
  });
  const load = (number: number) => loadCustomerPhotoUrl(testId(31), testId(number)).catch(photoErrorKindOf);
  const loading = [81, 81, 82, 83, 84, 85].map(load);
  await expect.poll(() => open.length).toBe(3);
  open[0]?.();
  await expect.poll(() => open.length).toBe(4);
  open[1]?.();
  await expect.poll(() => open.length).toBe(5);
  for (const answer of open) answer();
  const [first, again, , , , missing] = await Promise.all(loading);
  expect(again).toBe(first);
  expect([missing, await load(85)]).toEqual(['failed', 'failed']);
  expect(sent.filter(isDownload)).toHaveLength(5);
});

test('photos that break off in the middle do not keep the others waiting', async () => {
  fakeClock();
  answerRequests(({ path }) => {
    if (!path.includes('/photos/')) return Response.json(pullPage());
    const isWhole = path.endsWith(testId(94));
    return new Response(
      isWhole ? jpeg : new ReadableStream({ start: (body) => body.enqueue(new Uint8Array(2)) }),
    );
  });
  const load = (number: number) => loadCustomerPhotoUrl(testId(31), testId(number)).catch(photoErrorKindOf);
  let last = '';
  const broken = [91, 92, 93].map(load);
  void load(94).then((outcome) => {
    last = outcome;
  });
  await passUntil(() => last !== '');
  expect(last).toMatch('blob:');
  expect(await Promise.all(broken)).toEqual(['offline', 'offline', 'offline']);
});

test.each([
  { width: 4_000, height: 3_000, small: [640, 480] },
  { width: 300, height: 200, small: [300, 200] },
  { width: 1, height: 5_000, small: [1, 640] },
])('a picture of $width × $height is sent as $small', async ({ width, height, small }) => {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d');
  const resized = await resizeCustomerPhoto(await canvas.convertToBlob());
  const image = await createImageBitmap(resized);
  expect([resized.type, image.width, image.height]).toEqual(['image/jpeg', ...small]);
  await expect(resizeCustomerPhoto(new Blob(['text']))).rejects.toMatchObject({ kind: 'invalid' });
});

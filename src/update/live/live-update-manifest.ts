/*
 * Fetches the manifest of one native build and lets it through only if it fits the schema and
 * agrees with what is computed here from its own fields. No configured origin or a 404 gives null,
 * meaning that there is nothing to install; other failures throw, so callers can tell the two
 * apart.
 */
import { z } from 'zod';
import {
  discardBody,
  fetchWithTimeout,
  type RequestFunction,
  readDeclaredContentLength,
  readJsonResponse,
} from '../../platform/http';
import { normalizeAbsoluteUrl } from '../../platform/http-urls';
import {
  liveUpdateBaseUrl,
  liveUpdateBundleId,
  liveUpdateBundlePath,
  liveUpdateChannel,
  liveUpdateManifestPath,
  sha256HexPattern,
} from './live-update-channel';

export const liveUpdateManifestSchemaVersion = 1;
export const liveUpdateManifestTimeoutMs = 15_000;
export const liveUpdateManifestMaxBytes = 65_536;
/**
 * This is 67,108,864 bytes; a manifest that states one byte more is refused.
 */
export const liveUpdateBundleMaxBytes = 64 * 1024 * 1024;
export const liveUpdateSignaturePattern = /^[A-Za-z0-9+/]+={0,2}$/;
export const liveUpdateSourceCommitPattern = /^[0-9a-f]{40}$/;

const manifestSchema = z.object({
  schemaVersion: z.literal(liveUpdateManifestSchemaVersion),
  channel: z.literal(liveUpdateChannel),
  nativeVersionCode: z.int().positive(),
  sequence: z.int().positive(),
  bundleId: z.string(),
  downloadUrl: z.string(),
  sha256: z.string().regex(sha256HexPattern),
  signature: z.string().max(2048).regex(liveUpdateSignaturePattern),
  size: z.int().positive().max(liveUpdateBundleMaxBytes),
  createdAt: z.string().refine(isExactIsoTime),
  sourceCommit: z.string().regex(liveUpdateSourceCommitPattern),
});

export type LiveUpdateManifest = z.infer<typeof manifestSchema>;

function isExactIsoTime(text: string): boolean {
  const time = new Date(text);
  // Only the form that toISOString writes survives the round trip: 2026-12-01T10:00:00Z is a valid
  // time but comes back with .000 before the Z, and so is refused. The NaN check must go first,
  // because toISOString throws on an invalid date.
  return !Number.isNaN(time.getTime()) && time.toISOString() === text;
}

/** Takes only a manifest of this native build whose bundle lies under its own digest on the update server. */
export function validateLiveUpdateManifest(
  value: unknown,
  nativeVersionCode: number,
  baseUrl: string | null = liveUpdateBaseUrl(),
): LiveUpdateManifest | null {
  // A value that doesn't fit leaves data undefined, so malformed input ends as null and not as an
  // exception.
  const manifest = manifestSchema.safeParse(value).data;
  if (!manifest || baseUrl === null || manifest.nativeVersionCode !== nativeVersionCode) return null;
  const { sequence, sha256, bundleId, downloadUrl } = manifest;
  // Id and address are rebuilt from version, sequence and digest and must match. The builders
  // throw on bad numbers or digests, but the schema and the version check have ruled those out by
  // now.
  const isExpectedBundle =
    bundleId === liveUpdateBundleId(nativeVersionCode, sequence, sha256) &&
    normalizeAbsoluteUrl(downloadUrl) === baseUrl + liveUpdateBundlePath(sha256);
  return isExpectedBundle ? manifest : null;
}

/** Null when the server has no bundle for this native build. */
export async function fetchLiveUpdateManifest(
  nativeVersionCode: number,
  request?: RequestFunction,
): Promise<LiveUpdateManifest | null> {
  const baseUrl = liveUpdateBaseUrl();
  if (baseUrl === null) return null;
  const response = await fetchWithTimeout(
    baseUrl + liveUpdateManifestPath(nativeVersionCode),
    { cache: 'no-store', headers: { Accept: 'application/json' } },
    liveUpdateManifestTimeoutMs,
    request,
  );
  if (!response.ok) {
    discardBody(response);
    if (response.status === 404) return null;
    throw new Error(`Live-update manifest request failed with HTTP ${response.status}.`);
  }
  // When no length can be read it counts as 0 and passes, which is why the same limit is also
  // handed to the reader of the body.
  if ((readDeclaredContentLength(response) ?? 0) > liveUpdateManifestMaxBytes) {
    discardBody(response);
    throw new Error('Live-update manifest declared an invalid response size.');
  }
  const body = await readJsonResponse(response, liveUpdateManifestMaxBytes, liveUpdateManifestTimeoutMs);
  const manifest = validateLiveUpdateManifest(body, nativeVersionCode, baseUrl);
  if (!manifest) throw new Error('Live-update manifest failed validation.');
  return manifest;
}

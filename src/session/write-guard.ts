import { translatorOf, type UiLocale } from '../domain/text/translate';
import { isRemoteSyncEnabled } from '../platform/run-mode';
import { loadAuthSession } from '../sync/queue/sync-state';
import { readStoredUiLocale } from '../ui/locale-choice';
import { permissionMessagesRu } from './permission-texts.ru';
import { permissionMessagesUzLatn } from './permission-texts.uz';
import { type Capability, capabilitiesForRole, type RoleCapabilities, resolveSessionRole } from './roles';

type PermissionKey = keyof typeof permissionMessagesRu;

type CapabilityOf<Key> = Key extends `permissions.${infer Name extends Capability}` ? Name : never;

/** The capabilities that a writing operation asks for; the others only shape the screens. */
export type GuardedCapability = CapabilityOf<PermissionKey>;

const dictionaries = { ru: permissionMessagesRu, 'uz-Latn': permissionMessagesUzLatn };

export const translatePermissionMessage = translatorOf(dictionaries);

export function capabilityDeniedMessage(
  capability: GuardedCapability,
  locale: UiLocale = readStoredUiLocale(),
): string {
  return translatePermissionMessage(locale, `permissions.${capability}`);
}

/** Reads the stored session each time: a role changed by the server counts for the very next write. */
export async function loadCurrentCapabilities(): Promise<RoleCapabilities> {
  const remoteEnabled = isRemoteSyncEnabled();
  return capabilitiesForRole(
    resolveSessionRole(remoteEnabled ? await loadAuthSession() : null, remoteEnabled),
  );
}

export async function requireCapability(capability: GuardedCapability): Promise<void> {
  const capabilities = await loadCurrentCapabilities();
  if (!capabilities[capability]) throw new Error(capabilityDeniedMessage(capability));
}

import { beginWrite, type Writer } from '../../session/begin-write';
import { loadCurrentCapabilities } from '../../session/write-guard';
import { refusal } from '../rules/refusal-texts';

/** Every command of this area begins here, before anything is read. */
export async function requireProcurementOwner(): Promise<Writer> {
  const { isOwner } = await loadCurrentCapabilities();
  if (!isOwner) throw refusal('ownerOnly');
  return beginWrite('everyone');
}

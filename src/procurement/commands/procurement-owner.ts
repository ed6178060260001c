import { beginWrite, type Writer } from '../../session/begin-write';
import { loadCurrentCapabilities } from '../../session/write-guard';

/** Every command of this area begins here, before anything is read. */
export async function requireProcurementOwner(): Promise<Writer> {
  const { isOwner } = await loadCurrentCapabilities();
  if (!isOwner) throw new Error('Только владелец может работать с закупками и поставщиками.');
  return beginWrite('everyone');
}

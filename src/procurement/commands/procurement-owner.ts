import { loadCurrentCapabilities } from '../../session/write-guard';

/** Comes first in every command of this area, before anything is read. */
export async function requireProcurementOwner(): Promise<void> {
  const { isOwner } = await loadCurrentCapabilities();
  if (!isOwner) throw new Error('Только владелец может работать с закупками и поставщиками.');
}

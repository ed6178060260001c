import type { LocalPendingChange } from '../../domain/commands/sync-records';
import { type WarehouseMapLevel, warehouseMapLevelSchema } from '../../domain/records/warehouse-map';
import { TranslatedError } from '../../domain/text/validation-texts';
import { beginWrite } from '../../session/begin-write';
import { loadRecordsWhere } from '../../store/table-readers';
import type { RenewCommand } from '../../sync/exchange/renewal';
import { writeChange } from '../../sync/queue/write-change';
import { mergeMapLevel } from './merge-map-level';

const changedMapTexts = {
  ru: 'Карту только что изменили на другом устройстве. Посмотрите, что на ней теперь, и повторите.',
  'uz-Latn': 'Xarita hozirgina boshqa qurilmada oʻzgartirildi. Unda nima borligini koʻrib, qaytadan urining.',
};

/**
 * A level is always stored and sent whole. What another phone has changed on it may arrive after the screen was drawn and
 * before this save has its turn: it stays.
 */
export async function saveWarehouseMapLevel(
  typed: WarehouseMapLevel,
  opened?: WarehouseMapLevel,
): Promise<void> {
  const { session } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const stored = await loadMapLevel(typed.id, pendingChanges);
    const level = opened ? stored && mergeMapLevel({ typed, opened, stored }) : typed;
    if (!level) throw new TranslatedError((locale) => changedMapTexts[locale]);
    return {
      commands: [
        { type: 'warehouseMap.saveLevel', payload: { level }, baseUpdatedAt: stored?.updatedAt ?? null },
      ],
      basis: stored,
      result: undefined,
    };
  });
}

const otherMapTexts = {
  ru: 'Эту карту перестроили на другом устройстве. Отмените эту запись и отметьте товар на карте заново.',
  'uz-Latn':
    'Bu xarita boshqa qurilmada qayta tuzildi. Bu yozuvni bekor qilib, tovarni xaritada qaytadan belgilang.',
};

/** What was put on the map goes onto the map as it is now. */
export const renewMapLevel: RenewCommand<'warehouseMap.saveLevel'> = async (made, pendingChanges) => {
  await beginWrite('canCreateInventoryLocations');
  const { level: typed } = made.payload;
  const stored = await loadMapLevel(typed.id, pendingChanges);
  if (!stored && made.baseUpdatedAt === null) return made;
  const opened = warehouseMapLevelSchema.safeParse(made.basis).data;
  const level = stored && opened && mergeMapLevel({ typed, opened, stored });
  if (!level) throw new TranslatedError((locale) => otherMapTexts[locale]);
  return { payload: { level }, baseUpdatedAt: stored.updatedAt, basis: stored };
};

export async function deleteWarehouseMapLevel(levelId: string): Promise<void> {
  const { session } = await beginWrite('canCreateInventoryLocations');
  return writeChange(session, async (pendingChanges) => {
    const stored = await loadMapLevel(levelId, pendingChanges);
    const baseUpdatedAt = stored?.updatedAt ?? null;
    const payload = { levelId, deletedAt: Date.now() };
    return { commands: [{ type: 'warehouseMap.deleteLevel', payload, baseUpdatedAt }], result: undefined };
  });
}

/** Nothing for a level that this device does not have yet. */
async function loadMapLevel(
  levelId: string,
  pendingChanges: readonly LocalPendingChange[],
): Promise<WarehouseMapLevel | undefined> {
  const [level] = await loadRecordsWhere('warehouseMapLevels', 'id', [levelId], pendingChanges);
  return level;
}

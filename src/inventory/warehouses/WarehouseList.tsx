import { type FormEvent, useState } from 'react';
import { textLengthLimits } from '../../domain/records/limits';
import { labelStoreLocations, type StockLocation } from '../../domain/records/locations';
import type { WarehouseMapLevel } from '../../domain/records/warehouse-map';
import { Alert } from '../../ui/Alert';
import { Badge } from '../../ui/Badge';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Field } from '../../ui/Field';
import { ListRow, RowLine } from '../../ui/ListRow';
import { useLocale } from '../../ui/LocaleProvider';
import { showWhole } from '../../ui/show-whole';
import { useSingleRun } from '../../ui/use-single-run';
import { useText } from '../../ui/use-text';
import { createContainerLocation, swapLocations } from '../stock/location-mutators';
import type { Storage } from './load-storage';
import { type StorageFailure, storageActionErrorState, useFailureText } from './storage-failure';
import { deletionRuleOf, orderStorageLocations } from './storage-rows';
import { translateStorageText } from './storage-texts';
import { WarehouseRow } from './WarehouseRow';

interface WarehouseListProps {
  storage: Storage;
  levels: readonly WarehouseMapLevel[];
  canManage: boolean;
}

export function WarehouseList({ storage, levels, canManage }: WarehouseListProps) {
  const t = useText(translateStorageText);
  /** A move shows at once, or a second tap would take it back. Kept until the list brings it. */
  const [movedTo, setMovedTo] = useState<ReadonlyMap<string, number>>(new Map());
  const placeOf = ({ id, sortOrder }: StockLocation) => movedTo.get(id) ?? sortOrder;
  if (movedTo.size > 0 && storage.locations.every((stored) => placeOf(stored) === stored.sortOrder)) {
    setMovedTo(new Map());
  }
  const shown = storage.locations
    .filter(({ isActive }) => canManage || isActive)
    .map((location) => ({ ...location, sortOrder: placeOf(location) }));
  const { stores, warehouses } = orderStorageLocations(shown);

  function swap(index: number, otherIndex: number) {
    const [moved, other] = [warehouses[index], warehouses[otherIndex]];
    if (!moved || !other) return;
    setMovedTo(new Map([...movedTo, [moved.id, other.sortOrder], [other.id, moved.sortOrder]]));
    // The list says by itself whether it went well.
    swapLocations([moved.id, other.id]).catch(() => setMovedTo(new Map()));
  }

  return (
    <>
      <Band divided>
        {labelStoreLocations(stores, storage.stores).map(({ id, label }) => (
          <ReadOnlyRow
            key={id}
            label={label}
            badge={t(`mobileStorage.badge.${canManage ? 'system' : 'store'}`)}
          />
        ))}
        {!canManage &&
          warehouses.map(({ id, label }) => (
            <ReadOnlyRow key={id} label={label} badge={t('mobileStorage.badge.readOnly')} />
          ))}
        {!canManage && warehouses.length === 0 && (
          <p className="px-4 py-3 text-ink-muted">{t('mobileStorage.seller.empty')}</p>
        )}
      </Band>
      {canManage && warehouses.length > 0 && (
        <Band divided>
          {warehouses.map((location, index) => (
            <WarehouseRow
              key={location.id}
              location={location}
              deletion={deletionRuleOf(location.id, storage.stock.movedLocationIds, levels)}
              canMoveUp={index > 0}
              canMoveDown={index < warehouses.length - 1}
              onSwap={(direction) => swap(index, direction === 'up' ? index - 1 : index + 1)}
            />
          ))}
        </Band>
      )}
      {canManage && <NewWarehouse />}
    </>
  );
}

function ReadOnlyRow({ label, badge }: { label: string; badge: string }) {
  return (
    <ListRow>
      <RowLine end={<Badge>{badge}</Badge>}>{label}</RowLine>
    </ListRow>
  );
}

function NewWarehouse() {
  const { locale } = useLocale();
  const t = useText(translateStorageText);
  const failureText = useFailureText();
  const [name, setName] = useState('');
  const [failure, setFailure] = useState<StorageFailure | null>(null);
  const { isRunning, run } = useSingleRun();

  function create(event: FormEvent) {
    event.preventDefault();
    const label = name.trim();
    if (!label) return;
    void run(async () => {
      setFailure(null);
      try {
        await createContainerLocation(label);
        setName('');
      } catch (error) {
        setFailure(storageActionErrorState(error, locale));
      }
    });
  }

  return (
    <Band padded headingLevel={3} title={t('mobileStorage.create.heading')}>
      <form onSubmit={create} className="flex items-start gap-2">
        <Field
          label={t('mobileStorage.create.nameAria')}
          labelAt="hidden"
          placeholder={t('mobileStorage.create.placeholder')}
          autoComplete="off"
          maxLength={textLengthLimits.short}
          hasCounter={name !== ''}
          disabled={isRunning}
          value={name}
          onText={(text) => {
            setName(text);
            setFailure(null);
          }}
          className="flex-1"
        />
        <Button
          type="submit"
          disabled={!name.trim()}
          busy={isRunning}
          busyLabel={t('mobileStorage.create.creating')}
        >
          {t('mobileStorage.create.action')}
        </Button>
      </form>
      {failure && (
        <Alert ref={showWhole} className="mt-3 scroll-mb-4">
          {failureText('mobileStorage.create.failed', failure)}
        </Alert>
      )}
    </Band>
  );
}

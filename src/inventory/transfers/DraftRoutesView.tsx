import { Map as MapIcon, PackageSearch } from 'lucide-react';
import { useMemo, useState } from 'react';
import { formatCount, formatNumber } from '../../domain/format/numbers';
import { textLengthLimits } from '../../domain/records/limits';
import { Band } from '../../ui/Band';
import { Button } from '../../ui/Button';
import { Chip } from '../../ui/Choice';
import { Disclosure } from '../../ui/Disclosure';
import { EmptyState } from '../../ui/EmptyState';
import { FactText } from '../../ui/FactText';
import { Field, TextAreaField } from '../../ui/Field';
import { IconButton } from '../../ui/IconButton';
import { ArrowRightIcon, PlusIcon, TrashIcon, WarningIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { useText } from '../../ui/use-text';
import { VirtualRows } from '../../ui/VirtualRows';
import type { TransferLineLabel } from '../transfer-rows';
import { transferDraftAutoSaveDelayMs } from './draft-editor';
import {
  buildTransferMapPlaces,
  groupTransferLinesByRoute,
  type RouteLine,
  type TransferRouteGroup,
} from './route-groups';
import { removeTransferDraftLine } from './transfer-form';
import { formatPacksAndPieces, formatPieces } from './transfer-quantities';
import type { TransferDraftSheetProps } from './transfer-sheet-props';
import { translateTransferText } from './transfer-texts';
import type { TransferSheet } from './use-transfer-sheet';

const routeUnitForms = { ru: ['маршрут', 'маршрута', 'маршрутов'], 'uz-Latn': 'yoʻnalish' } as const;
const routeLineHeight = 87;

type GoodsNames = ReadonlyMap<string, TransferLineLabel>;

interface DraftRoutesViewProps extends Pick<TransferDraftSheetProps, 'lineLabels'> {
  sheet: TransferSheet;
}

export function DraftRoutesView({ lineLabels, sheet }: DraftRoutesViewProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const [sortByMap, setSortByMap] = useState(true);
  const { form, locationLabels, plannedQuantity, mapLevels } = sheet;
  const goods = useMemo(() => new Map(lineLabels.map((label) => [label.variantId, label])), [lineLabels]);
  const mapPlaces = useMemo(() => buildTransferMapPlaces(mapLevels, locale), [mapLevels, locale]);
  const routes = useMemo(
    () =>
      groupTransferLinesByRoute({
        lines: form.lines,
        mapPlaces,
        locationLabels,
        productLabelOf: (variantId) => goods.get(variantId)?.productLabel,
        sortByMap,
        locale,
      }),
    [form.lines, mapPlaces, locationLabels, goods, sortByMap, locale],
  );
  return (
    <>
      <Band className="px-4 pt-2 pb-3">
        <div className="flex min-h-11 flex-wrap items-center justify-between gap-x-3">
          <span className="text-small text-ink-muted">
            <FactText>
              {t('mobileProducts.transferDraft.draft.summary', {
                routes: formatCount(routes.length, locale, routeUnitForms),
                count: formatNumber(form.lines.length, locale),
                quantity: formatPieces(plannedQuantity ?? 0, locale),
              })}
            </FactText>
          </span>
          {form.lines.length > 0 && (
            <Chip
              compact
              chosen={sortByMap}
              aria-label={t('mobileProducts.transferDraft.sort.aria')}
              onClick={() => setSortByMap(!sortByMap)}
            >
              {t('mobileProducts.transferDraft.sort.shelves')}
            </Chip>
          )}
        </div>
        {form.lines.length > 0 && (
          <Button
            look="secondary"
            compact
            icon={<PlusIcon className="size-5" />}
            aria-label={t('mobileProducts.transferDraft.add.aria')}
            onClick={() => sheet.switchTab('add')}
            className="mt-2 w-full px-3! text-small! font-medium!"
          >
            {t('mobileProducts.transferDraft.add.hint')}
          </Button>
        )}
      </Band>
      {routes.length === 0 && (
        <Band>
          <EmptyState icon={<PackageSearch className="size-7" />}>
            {t('mobileProducts.transferDraft.list.empty')}
          </EmptyState>
        </Band>
      )}
      {routes.map((route, index) => (
        <RouteBand key={route.key} route={route} number={index + 1} goods={goods} sheet={sheet} />
      ))}
      <DraftDetails sheet={sheet} />
    </>
  );
}

interface RouteBandProps {
  route: TransferRouteGroup;
  number: number;
  goods: GoodsNames;
  sheet: TransferSheet;
}

function RouteBand({ route, number, goods, sheet }: RouteBandProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const firstPlaced = route.lines.find(({ mapPlace }) => mapPlace !== null);
  return (
    <Band>
      <div className="flex items-center gap-3 px-4 py-2">
        <div className="min-w-0 flex-1">
          <h3 className="font-semibold text-balance">
            {route.fromLabel} <ArrowRightIcon className="size-4 text-ink-muted" /> {route.toLabel}
          </h3>
          <div className="text-small text-ink-muted">
            {t('mobileProducts.transferDraft.route.title', {
              number: formatNumber(number, locale),
              count: formatNumber(route.lines.length, locale),
            })}
          </div>
        </div>
        {firstPlaced && (
          <Button
            look="text"
            icon={<MapIcon className="size-5" />}
            aria-label={t('mobileProducts.transferDraft.route.mapAria', { number })}
            onClick={() => sheet.showOnMap(firstPlaced.line)}
          >
            {t('mobileProducts.transferDraft.route.map')}
          </Button>
        )}
      </div>
      <div className="px-4">
        <VirtualRows
          items={route.lines}
          keyOf={({ line }) => line.id}
          estimateHeight={() => routeLineHeight}
          resetKey=""
        >
          {(routeLine) => (
            <RouteLineRow routeLine={routeLine} goods={goods.get(routeLine.line.variantId)} sheet={sheet} />
          )}
        </VirtualRows>
      </div>
    </Band>
  );
}

interface RouteLineRowProps {
  routeLine: RouteLine;
  goods: TransferLineLabel | undefined;
  sheet: TransferSheet;
}

function RouteLineRow({ routeLine: { line, mapPlace }, goods, sheet }: RouteLineRowProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const product = goods?.productLabel ?? t('mobileProducts.transferDraft.fallback.product');
  const variant = goods?.variantLabel ?? line.variantId;
  return (
    <div className="border-t border-line pt-2 pb-2.5 pl-4">
      <div className="flex items-start pr-1">
        <div className="min-w-0 flex-1">
          <div className="font-semibold">{product}</div>
          <div className="text-small text-ink-muted">{variant}</div>
        </div>
        <IconButton
          label={t('mobileProducts.transferDraft.line.removeAria', { product, variant })}
          onClick={() => sheet.editor.change((form) => removeTransferDraftLine(form, line.id))}
          className="-mt-2 text-ink-muted"
        >
          <TrashIcon className="size-5" />
        </IconButton>
      </div>
      <div className="flex flex-wrap items-baseline justify-between gap-x-3 pt-1 pr-4">
        <PlannedQuantity>
          {t('mobileProducts.transferDraft.line.plan', {
            planned: formatPacksAndPieces(line.quantity, goods?.piecesPerPack ?? null, locale),
          })}
        </PlannedQuantity>
        {mapPlace ? (
          <span className="ml-auto flex items-baseline gap-2 text-small">
            <span className="font-semibold">{mapPlace.label}</span>
            <button
              type="button"
              aria-label={t('mobileProducts.transferDraft.line.mapAria', { product, variant })}
              onClick={() => sheet.showOnMap(line)}
              className="tap-44 font-medium text-action-ink"
            >
              {t('mobileProducts.transferDraft.line.showPlace')}
            </button>
          </span>
        ) : (
          <span
            role="img"
            aria-label={t('mobileProducts.transferDraft.line.noMapAria')}
            className="ml-auto self-center text-warning"
          >
            <WarningIcon className="size-4.5" />
          </span>
        )}
      </div>
    </div>
  );
}

/** «План:» is quiet, what it names is not. */
function PlannedQuantity({ children }: { children: string }) {
  const end = children.indexOf(':') + 1;
  return (
    <span>
      <span className="text-small text-ink-muted">{children.slice(0, end)}</span>
      <span className="font-semibold">{children.slice(end)}</span>
    </span>
  );
}

/** Rarely wanted, so they stand folded away after the last way. */
function DraftDetails({ sheet }: { sheet: TransferSheet }) {
  const t = useText(translateTransferText);
  const { form, editor, isKept, isBusy } = sheet;
  return (
    <Disclosure padded title={t('mobileProducts.transferDraft.meta.title')}>
      <div className="grid gap-3">
        <Field
          label={t('mobileProducts.transferDraft.field.title')}
          maxLength={textLengthLimits.name}
          value={form.title}
          onText={(title) =>
            editor.change((current) => ({ ...current, title }), transferDraftAutoSaveDelayMs)
          }
        />
        <TextAreaField
          label={t('mobileProducts.transferDraft.field.note')}
          placeholder={t('mobileProducts.transferDraft.field.optional')}
          maxLength={textLengthLimits.text}
          value={form.note}
          onText={(note) => editor.change((current) => ({ ...current, note }), transferDraftAutoSaveDelayMs)}
        />
        {isKept && (
          <Button
            look="secondary"
            isDanger
            icon={<TrashIcon className="size-5" />}
            disabled={isBusy}
            onClick={sheet.askToDelete}
          >
            {t('mobileProducts.transferDraft.delete.draft')}
          </Button>
        )}
      </div>
    </Disclosure>
  );
}

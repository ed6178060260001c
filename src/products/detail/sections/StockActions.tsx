// What can be done with the stock: the urgent thing at once, the others a tap further away.
import { type ReactNode, useId, useState } from 'react';
import type { ProductDetailSummary } from '../../../catalog/summary/product-detail-summary';
import { useCurrentCapabilities } from '../../../session/use-current-capabilities';
import { Badge } from '../../../ui/Badge';
import { Button } from '../../../ui/Button';
import { Columns } from '../../../ui/Columns';
import { ChevronDownIcon } from '../../../ui/icons';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';
import { canMoveStock, productPrimaryAction } from '../model/stock-advice';

/**
 * The handlers are given no product or variant, so whoever supplies them must already know which
 * product is meant.
 */
export interface StockActionHandlers {
  onReceive: () => void;
  onTransfer: () => void;
  onAdjust: () => void;
}

interface StockActionsProps extends StockActionHandlers {
  summary: ProductDetailSummary;
}

export function StockActions({ summary, onReceive, onTransfer, onAdjust }: StockActionsProps) {
  const t = useText(translateProductDetailText);
  const capabilities = useCurrentCapabilities();
  // Null also when the urgent thing is not allowed to this user; no other action is then put
  // forward in its place. When it is set, canMoveStock has already held, so its button needs no
  // disabled state.
  const urgent = productPrimaryAction(summary, capabilities);
  // This order is the order of the buttons. `as const` keeps the names literal, so the text keys
  // built from them can be checked.
  const actions = [
    { name: 'receive', isAllowed: capabilities.canReceiveInventory, run: onReceive },
    { name: 'transfer', isAllowed: capabilities.canDirectTransferInventory, run: onTransfer },
    { name: 'adjust', isAllowed: capabilities.canAdjustInventory, run: onAdjust },
  ] as const;
  // The urgent action is taken out so that it isn't offered twice: with all three allowed and a
  // transfer urgent, receive and adjust remain and the badge says 2. With nothing urgent, all the
  // allowed ones stay.
  const others = actions.filter(({ name, isAllowed }) => isAllowed && name !== urgent?.action);
  const canMove = canMoveStock(summary);
  // One hint for two places: in the open when there are no other actions, otherwise inside the
  // folded part.
  const hint = <StockHint summary={summary} />;
  // Without an active variant the other actions stay visible but disabled, and the reason takes
  // the place of the hint. A last button in an odd position fills its row, such as the third of
  // three.
  return (
    <>
      {urgent && (
        <>
          <p className="mt-3 text-small text-ink-muted">
            {t(`mobileProductDetail.primary.${urgent.action}.${urgent.need}.hint`)}
          </p>
          <Button className="mt-2 w-full" onClick={urgent.action === 'receive' ? onReceive : onTransfer}>
            {t(`mobileProductDetail.primary.${urgent.action}.${urgent.need}.label`)}
          </Button>
        </>
      )}
      {others.length === 0 && hint}
      {others.length > 0 && (
        <MoreActions count={others.length}>
          <Columns>
            {others.map(({ name, run }) => (
              <Button
                key={name}
                look="secondary"
                disabled={!canMove}
                onClick={run}
                className="last:odd:col-span-full"
              >
                {t(`mobileProductDetail.hero.action.${name}`)}
              </Button>
            ))}
          </Columns>
          {canMove ? hint : <Hint>{t('mobileProductDetail.hero.noActiveVariant')}</Hint>}
        </MoreActions>
      )}
    </>
  );
}

function StockHint({ summary }: { summary: ProductDetailSummary }) {
  const t = useText(translateProductDetailText);
  if (!canMoveStock(summary)) return <Hint>{t('mobileProductDetail.inventory.hint.noVariant')}</Hint>;
  // Archived variants don't count: two active ones out of five bring the hint, one out of five
  // brings nothing, as React draws no `false`.
  const activeVariants = summary.variantRows.filter(({ isActive }) => isActive);
  return activeVariants.length > 1 && <Hint>{t('mobileProductDetail.inventory.hint.multipleVariants')}</Hint>;
}

const Hint = ({ children }: { children: string }) => (
  <p className="mt-3 text-small text-ink-muted">{children}</p>
);

function MoreActions({ count, children }: { count: number; children: ReactNode }) {
  const t = useText(translateProductDetailText);
  // Closed at first. The state lives as long as this component, so it is lost when no other
  // actions remain and the part is taken away.
  const [isOpen, setOpen] = useState(false);
  const bodyId = useId();
  return (
    <div className="-mx-4 mt-3 -mb-4 border-t border-line">
      <button
        type="button"
        aria-label={t('mobileProductDetail.hero.moreActionsAria')}
        aria-expanded={isOpen}
        aria-controls={bodyId}
        onClick={() => setOpen(!isOpen)}
        className="focus-inside flex min-h-12 w-full items-center gap-2 py-1 pr-3 pl-4 text-left font-medium transition-colors active:bg-sunken"
      >
        {t('mobileProductDetail.hero.moreActions')} <Badge small>{count}</Badge>
        <ChevronDownIcon
          className={classNames(
            'ml-auto size-4.5 text-ink-muted transition-[rotate] duration-base',
            isOpen && 'rotate-180',
          )}
        />
      </button>
      {isOpen && (
        <div id={bodyId} className="animate-item-in px-4 pb-4">
          {children}
        </div>
      )}
    </div>
  );
}

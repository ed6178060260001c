// The ways from the catalogue to what is done with its goods: buying them, moving them, the places where they lie.
import { useId } from 'react';
import { Link } from 'react-router';
import { formatNumber } from '../../domain/format/numbers';
import { Badge } from '../../ui/Badge';
import { useLocale } from '../../ui/LocaleProvider';
import { classNames, textButtonStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import { tagChatRoutePath } from '../attributes/tag-chat-link';
import { translateProductsText } from './product-list-texts';

export interface ManagementLinksProps {
  canManageProducts: boolean;
  /** Products in stock without tags; null until they are counted, when the link already keeps its place. */
  untaggedCount: number | null;
  canTransferInventory: boolean;
  isTransferDisabled: boolean;
  onOpenTransfer: () => void;
  canViewInventoryLocations: boolean;
  canCreateInventoryLocations: boolean;
  onOpenStorage: () => void;
}

const entryStyle = classNames(textButtonStyle, 'min-w-fit! flex-1 whitespace-nowrap');

export function ManagementLinks({
  canManageProducts,
  untaggedCount,
  canTransferInventory,
  isTransferDisabled,
  onOpenTransfer,
  canViewInventoryLocations,
  canCreateInventoryLocations,
  onOpenStorage,
}: ManagementLinksProps) {
  const { locale } = useLocale();
  const text = useText(translateProductsText);
  const hintId = useId();
  const count = untaggedCount ? formatNumber(untaggedCount, locale) : undefined;
  if (!canManageProducts && !canTransferInventory && !canViewInventoryLocations) return null;
  const isBlocked = canTransferInventory && isTransferDisabled;
  // An owner can do something about it himself.
  const hasHint = isBlocked && !canCreateInventoryLocations && !canManageProducts;
  return (
    <>
      <nav
        aria-label={text('mobileProducts.toolbar.management.aria')}
        className="mt-1 -mb-2 flex flex-wrap gap-x-2"
      >
        {canManageProducts && (
          <Link to="/purchases" data-tour="mobile-products-purchases" className={entryStyle}>
            {text('mobileProducts.toolbar.management.purchases')}
          </Link>
        )}
        {canManageProducts && untaggedCount !== 0 && (
          <Link
            to={tagChatRoutePath}
            title={count && text('mobileProducts.toolbar.management.tagsPending', { count })}
            className={entryStyle}
          >
            {text('mobileProducts.toolbar.management.tags')}
            <span className={classNames(!count && 'invisible')}>
              <Badge small>{count ?? 0}</Badge>
            </span>
          </Link>
        )}
        {canTransferInventory && (
          <button
            type="button"
            aria-disabled={isBlocked}
            aria-describedby={hasHint ? hintId : undefined}
            title={isBlocked ? text('mobileProducts.toolbar.management.transferDisabledTitle') : undefined}
            onClick={isBlocked ? undefined : onOpenTransfer}
            className={classNames(entryStyle, isBlocked && 'text-on-disabled!')}
          >
            {text('mobileProducts.toolbar.management.transfer')}
          </button>
        )}
        {canViewInventoryLocations && (
          <button
            type="button"
            data-tour="mobile-products-storage"
            onClick={onOpenStorage}
            className={entryStyle}
          >
            {text('mobileProducts.toolbar.management.storage')}
          </button>
        )}
      </nav>
      {hasHint && (
        <p id={hintId} className="mt-2 text-center text-small text-ink-muted">
          {text('mobileProducts.toolbar.management.transferDisabledHint')}
        </p>
      )}
    </>
  );
}

// The goods of the draft. A tap on one line draws only that line again, however many there are.
import { memo, type RefObject } from 'react';
import { useLatest } from '../ui/use-latest';
import { SaleLineCard, type SaleLineCardProps } from './lines/LineCard';
import type { SaleScreen } from './use-sale-screen';
import type { SaleViewLine } from './view-model/view-model-types';

export function SaleLines({ screen }: { screen: SaleScreen }) {
  const { capabilities, moneyConfig, usesDirectPriceInput, view } = screen;
  const latestScreen = useLatest(screen);
  const draftId = view.draft?.id;
  if (draftId === undefined) return null;
  return view.lines.map((line) => (
    <SaleLineRow
      key={line.id}
      draftId={draftId}
      line={line}
      usesDirectPriceInput={usesDirectPriceInput}
      moneyConfig={moneyConfig}
      canViewCosts={capabilities.canViewCosts}
      canManageProducts={capabilities.canManageProducts}
      screen={latestScreen}
    />
  ));
}

interface SaleLineRowProps
  extends Pick<
    SaleLineCardProps,
    'usesDirectPriceInput' | 'moneyConfig' | 'canViewCosts' | 'canManageProducts'
  > {
  draftId: string;
  line: SaleViewLine;
  screen: RefObject<SaleScreen>;
}

const SaleLineRow = memo(function SaleLineRow({ draftId, line, screen, ...look }: SaleLineRowProps) {
  return (
    <SaleLineCard
      {...look}
      line={line}
      cardRef={(card) => screen.current.lineFocus.keepCard(line.id, card)}
      onRemove={() => screen.current.removal.askLineRemoval(line)}
      onChangeQuantity={(change) => screen.current.changeLineQuantity(line, change)}
      shownCart={() => screen.current.view.draft}
      onSaveUnitPrice={(price) => {
        const { lineSettings, quantities } = screen.current;
        const storing = lineSettings.saveLineUnitPrice(draftId, line.id, price);
        quantities.followPrice(draftId, line.id, price, storing);
        return storing;
      }}
      onPriceBlockingChange={(isBlocking) =>
        screen.current.lineSettings.setPriceEditBlocking(line.id, isBlocking)
      }
      onSavePack={(piecesPerPack) => screen.current.lineSettings.savePackSize(line.variantId, piecesPerPack)}
    />
  );
});

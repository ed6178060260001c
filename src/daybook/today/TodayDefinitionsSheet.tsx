import { DefinitionsSheet } from '../../ui/DefinitionsSheet';
import { useText } from '../../ui/use-text';
import { type TodayTextKey, translateTodayText } from './today-texts';

const todayDefinitionTerms: readonly [TodayTextKey, TodayTextKey][] = [
  ['today.summary.headline', 'today.definitions.sold'],
  ['today.summary.salePayment', 'today.definitions.salePayment'],
  ['today.summary.newDebt', 'today.definitions.newDebt'],
  ['today.summary.returnRefund', 'today.definitions.returnRefund'],
];

const ownerDefinitionTerms: readonly [TodayTextKey, TodayTextKey][] = [
  ['today.summary.debtSettlement', 'today.definitions.debtSettlement'],
  ['today.summary.expenses', 'today.definitions.expenses'],
  ['today.summary.afterExpenses', 'today.definitions.afterExpenses'],
  ['today.summary.profit', 'today.definitions.profit'],
];

export interface TodayDefinitionsSheetProps {
  isOwnerView: boolean;
  onClose: () => void;
}

export function TodayDefinitionsSheet({ isOwnerView, onClose }: TodayDefinitionsSheetProps) {
  const t = useText(translateTodayText);
  const terms = isOwnerView ? [...todayDefinitionTerms, ...ownerDefinitionTerms] : todayDefinitionTerms;
  return (
    <DefinitionsSheet
      title={t('today.definitions.open')}
      definitions={terms.map(([term, meaning]) => ({ term: t(term), meaning: t(meaning) }))}
      onClose={onClose}
    />
  );
}

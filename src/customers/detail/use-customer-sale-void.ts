import { useSaleVoid } from '../../accounting/voids/use-sale-void';
import { useText } from '../../ui/use-text';
import { translateDetailText } from './detail-texts';
import type { CustomerBooks } from './model/customer-books';
import { findSaleRecord } from './model/customer-detail-model';
import { moneyToastMs } from './sheets/money-toasts';

/** The sale, return or debt entry whose void is being asked for. */
export function useCustomerSaleVoid(books: CustomerBooks) {
  const t = useText(translateDetailText);
  return useSaleVoid(
    (saleId) => findSaleRecord(saleId, books),
    (sale, isShared) => {
      const words = sale?.isDebtEntry ? 'voidDebt' : sale?.isReturn ? 'voidReturn' : 'voidSale';
      return {
        failure: t(`customers.detail.${words}.error`),
        success: t(`customers.detail.${words}.title`),
        successOptions: {
          description: t(
            isShared ? 'customers.detail.void.pendingServer' : `customers.detail.${words}.local`,
          ),
          durationMs: moneyToastMs,
        },
      };
    },
  );
}

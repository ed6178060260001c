import type { SyncCommand } from '../../domain/commands/wire';

/** Whoever has to enter a refused command again must know for whom it was, and how much. */
export interface CommandSubject {
  customerId: string | null;
  amountUzs: number | null;
  name: string | null;
}

/** Of a command that carries no new sale. */
export function readCommandSubject({ type, payload }: SyncCommand): CommandSubject {
  const about = (subject: Partial<CommandSubject>): CommandSubject => ({
    customerId: null,
    amountUzs: null,
    name: null,
    ...subject,
  });
  switch (type) {
    case 'payment.settle':
    case 'payment.credit-payout':
      return about({ customerId: payload.payment.customerId, amountUzs: payload.payment.amount });
    case 'customer.add-debt':
      return about({ customerId: payload.sale.customerId, amountUzs: payload.sale.total });
    case 'customer.correct-debt':
      return about({
        customerId: payload.replacementSale.customerId,
        amountUzs: payload.replacementSale.total,
      });
    case 'expense.create':
      return about({ name: payload.expense.categoryLabel, amountUzs: payload.expense.amount });
    case 'customer.upsert':
      return about({ name: payload.customer.name });
    case 'supplier.upsert':
      return about({ name: payload.supplier.name });
    case 'product.upsert':
    case 'product.save':
    case 'product.save-with-initial-stock':
      return about({ name: payload.product.modelName });
    default:
      return about({});
  }
}

import { loadReturnedSince } from '../../accounting/voids/returned-since';
import { Alert } from '../../ui/Alert';
import { useLiveQuery } from '../../ui/use-live-query';
import type { CheckoutDraft } from './finalize-sheet-types';
import type { CheckoutWords } from './finalize-sheet-words';

/** Whoever takes off a sale what came back as a return has it come back twice. */
export function ReturnedSinceAlert({
  correctedSaleId,
  lines,
  words,
}: {
  correctedSaleId: string;
  lines: CheckoutDraft['lines'];
  words: CheckoutWords;
}) {
  const count = useLiveQuery(
    async () => loadReturnedSince(correctedSaleId, lines),
    [correctedSaleId, lines],
    0,
  );
  if (count === 0) return null;
  return (
    <Alert tone="warning" className="mb-3">
      {words.t('sales.finalize.correction.returnedSince', { count })}
    </Alert>
  );
}

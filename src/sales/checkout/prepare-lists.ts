import { readStoredUiLocale } from '../../ui/locale-choice';
import { untilScreenIsRead } from '../../ui/use-live-query';

/** A sale changes the lists that he often looks at next: they are worked out while he puts the goods into the bag. */
export async function prepareLists(): Promise<void> {
  await untilScreenIsRead();
  const [{ prepareGoodsList }, { prepareCustomerList }] = await Promise.all([
    import('../../catalog/rows/prepare-catalog'),
    import('../../customers/list/customer-list-index'),
  ]);
  await prepareGoodsList();
  await untilScreenIsRead();
  await prepareCustomerList(readStoredUiLocale());
}

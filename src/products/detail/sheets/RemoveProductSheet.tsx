import { useState } from 'react';
import { archiveProduct, deleteProduct } from '../../../catalog/editing/remove-product';
import type { Product } from '../../../domain/records/products';
import { ConfirmSheet } from '../../../ui/ConfirmSheet';
import { useSheetSubmit } from '../../../ui/use-sheet-submit';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';

const wordsOf = {
  delete: {
    title: 'deleteTitle',
    description: 'deleteDescription',
    body: 'deleteBody',
    confirm: 'confirmDelete',
    progress: 'deleting',
    failure: 'deleteFailure',
  },
  archive: {
    title: 'archiveTitle',
    description: 'archiveDescription',
    body: 'archiveBody',
    confirm: 'confirmArchive',
    progress: 'archiving',
    failure: 'archiveFailure',
  },
} as const;

interface RemoveProductSheetProps {
  product: Product;
  /** Nothing in the books names it; otherwise it goes into the archive. */
  canDelete: boolean;
  onClose: () => void;
  onRemoved: () => void;
}

export function RemoveProductSheet({ product, canDelete, onClose, onRemoved }: RemoveProductSheetProps) {
  const t = useText(translateProductDetailText);
  // What he is asked does not change while he reads it.
  const [way] = useState<keyof typeof wordsOf>(canDelete ? 'delete' : 'archive');
  const text = (part: keyof (typeof wordsOf)['delete']) =>
    t(`mobileProductDetail.management.remove.${wordsOf[way][part]}`, { product: product.modelName });
  const { isPending, errorText, submit } = useSheetSubmit({
    save: () => (way === 'delete' ? deleteProduct(product.id) : archiveProduct(product.id)),
    failureText: text('failure'),
    onSaved: onRemoved,
  });
  return (
    <ConfirmSheet
      title={text('title')}
      description={text('description')}
      confirmLabel={text('confirm')}
      confirmingLabel={text('progress')}
      isConfirming={isPending}
      error={errorText}
      onCancel={onClose}
      onConfirm={() => submit()}
    >
      <p className="mt-2">{text('body')}</p>
    </ConfirmSheet>
  );
}

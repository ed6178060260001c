import { useState } from 'react';
import { findMergeRefusal, mergeProducts } from '../../../catalog/editing/merge-products';
import { ProductMergeTransferDraftError } from '../../../catalog/editing/merge-records';
import { type CatalogProductOption, pickerOptionsOf } from '../../../catalog/product-picker/picker-options';
import { livingProducts } from '../../../domain/records/merged-goods';
import type { Product } from '../../../domain/records/products';
import type { UiLocale } from '../../../domain/text/translate';
import { localizedValidationMessage } from '../../../domain/text/validation-texts';
import { loadLocalProducts } from '../../../store/table-readers';
import { useLocale } from '../../../ui/LocaleProvider';
import { useToast } from '../../../ui/toasts';
import { shortPatienceMs } from '../../../ui/use-is-long';
import { useSingleRun } from '../../../ui/use-single-run';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';

export interface DuplicateMerge {
  /** Null until a duplicate has been chosen. */
  targetLabel: string | null;
  /** The catalogue is being read for the picker. */
  isLoading: boolean;
  isMerging: boolean;
  errorText: string | null;
  openPicker: () => void;
  merge: () => void;
}

export interface DuplicatePicker {
  query: string;
  options: readonly CatalogProductOption[];
  search: (query: string) => void;
  choose: (option: CatalogProductOption) => void;
  close: () => void;
}

/** Joins a second card of the same goods with this one; which of the two remains, `onMerged` is told. */
export function useDuplicateMerge(
  product: Product,
  onMerged: (productId: string) => void,
): { merge: DuplicateMerge; picker: DuplicatePicker | null } {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const toast = useToast();
  const loading = useSingleRun(shortPatienceMs);
  const merging = useSingleRun();
  const [target, setTarget] = useState<CatalogProductOption | null>(null);
  const [picker, setPicker] = useState<Pick<DuplicatePicker, 'query' | 'options'> | null>(null);
  const [errorText, setErrorText] = useState<string | null>(null);

  async function openMergePicker() {
    setErrorText(null);
    try {
      const options = buildMergeCandidateOptions(await loadLocalProducts(), product.id, locale);
      setPicker({ query: product.modelName, options });
    } catch {
      setErrorText(t('mobileProductDetail.management.merge.loadError'));
    }
  }

  async function tellRefusalOf(duplicate: CatalogProductOption) {
    const refusal = await findMergeRefusal(product.id, duplicate.id);
    if (refusal) setErrorText(mergeFailureText(refusal));
  }

  async function mergeWithSelectedDuplicate() {
    if (target === null) return;
    setErrorText(null);
    try {
      const remainingId = await mergeProducts(product.id, target.id);
      setTarget(null);
      toast.success(t('mobileProductDetail.management.merge.done'));
      onMerged(remainingId);
    } catch (failure) {
      setErrorText(mergeFailureText(failure));
    }
  }

  function mergeFailureText(failure: unknown): string {
    if (failure instanceof ProductMergeTransferDraftError) {
      return t('mobileProductDetail.management.merge.transferDraftBlocked', {
        title: failure.transferDraftTitle,
      });
    }
    return localizedValidationMessage(failure, locale, t('mobileProductDetail.management.merge.failure'));
  }

  return {
    merge: {
      targetLabel: target?.label ?? null,
      isLoading: loading.isRunning,
      isMerging: merging.isRunning,
      errorText,
      openPicker: () => void loading.run(openMergePicker),
      merge: () => void merging.run(mergeWithSelectedDuplicate),
    },
    picker: picker && {
      ...picker,
      search: (query) => setPicker({ ...picker, query }),
      choose(option) {
        setTarget(option);
        setErrorText(null);
        setPicker(null);
        void loading.run(() => tellRefusalOf(option));
      },
      close: () => setPicker(null),
    },
  };
}

/** What is part of another card already is no card of its own. */
export function buildMergeCandidateOptions(
  products: readonly Product[],
  currentProductId: string,
  locale: UiLocale,
): CatalogProductOption[] {
  const others = livingProducts(products).filter(({ id }) => id !== currentProductId);
  return pickerOptionsOf(others, locale);
}

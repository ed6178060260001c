// The customer of the draft: chosen, removed, or entered on the spot.

import { useRef, useState } from 'react';
import { updateSaleDraftDetails } from '../../accounting/drafts/draft-store';
import { createCustomer } from '../../customers/editing/create-customer';
import { type CustomerFields, emptyCustomerFields } from '../../customers/editing/customer-input';
import { useNewCustomerPhotoUploader } from '../../customers/photos/use-new-customer-photo';
import { normalizeOptionalText } from '../../domain/records/names';
import { useSingleRun } from '../../ui/use-single-run';
import type { SaleDrafts } from '../drafts/use-sale-drafts';
import type { PageMessages } from '../screen/use-page-messages';
import type { SalePageSheetState } from '../screen/use-sale-page-sheet-state';

interface CustomerCreateForm extends CustomerFields {
  photo: Blob | null;
}

export const emptyCustomerCreateForm: CustomerCreateForm = { ...emptyCustomerFields, photo: null };

export interface DraftCustomer {
  /** What the picker could not do. */
  failure: 'create' | 'select' | null;
  createForm: CustomerCreateForm;
  isCreatingCustomer: boolean;
  changeCreateForm: (form: CustomerCreateForm) => void;
  startCreate: (initialName?: string) => void;
  cancelCreate: () => void;
  closeCustomerPicker: () => void;
  setDraftCustomer: (customerId: string | null) => Promise<void>;
  whenCustomerStored: () => Promise<void>;
  createCustomerFromPicker: () => Promise<void>;
}

export function useDraftCustomer({
  drafts,
  messages,
  sheets,
}: {
  drafts: SaleDrafts;
  messages: PageMessages;
  sheets: SalePageSheetState;
}): DraftCustomer {
  const [createForm, changeCreateForm] = useState(emptyCustomerCreateForm);
  const creating = useSingleRun();
  const latestChoice = useRef(Promise.resolve());
  const uploadPhoto = useNewCustomerPhotoUploader();

  function resetCreate(name = '') {
    changeCreateForm({ ...emptyCustomerCreateForm, name });
    messages.show({ customerFailure: null });
  }

  function closeCustomerPicker() {
    resetCreate();
    sheets.closeCustomerSheet();
  }

  async function createAndSelect() {
    const { photo, ...fields } = createForm;
    let failure: 'create' | 'select' = 'select';
    messages.show({ customerFailure: null });
    try {
      const draftId = await drafts.resolveActiveDraftId();
      failure = 'create';
      const customerId = await createCustomer(fields);
      if (photo) uploadPhoto(customerId, photo);
      failure = 'select';
      await updateSaleDraftDetails({ draftId, customerId }).catch((error) => {
        // The customer exists by now: entering him again would make two of him.
        sheets.changeCustomerQuery(normalizeOptionalText(fields.name) ?? '');
        changeCreateForm(emptyCustomerCreateForm);
        sheets.showCustomerSearch();
        throw error;
      });
      closeCustomerPicker();
    } catch {
      messages.show({ customerFailure: failure });
    }
  }

  async function storeCustomer(customerId: string | null) {
    messages.clearPageFeedback();
    try {
      const draftId = await drafts.resolveActiveDraftId();
      await updateSaleDraftDetails({ draftId, customerId });
      // Whoever takes a customer off may have opened the picker for the next one.
      if (customerId !== null) closeCustomerPicker();
    } catch {
      messages.show({ customerFailure: customerId === null ? 'remove' : 'select' });
    }
  }

  const { customerFailure } = messages;
  return {
    failure: customerFailure === 'remove' ? null : customerFailure,
    createForm,
    isCreatingCustomer: creating.isRunning,
    changeCreateForm,
    startCreate(initialName) {
      resetCreate(initialName);
      sheets.showCustomerCreate();
    },
    cancelCreate() {
      resetCreate();
      sheets.showCustomerSearch();
    },
    closeCustomerPicker,

    setDraftCustomer(customerId) {
      latestChoice.current = storeCustomer(customerId);
      return latestChoice.current;
    },

    whenCustomerStored: () => latestChoice.current,

    createCustomerFromPicker: () => creating.run(createAndSelect),
  };
}

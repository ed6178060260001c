import { useCallback, useEffect, useRef, useState } from 'react';
import type { StaffDirectoryResponse } from '../../domain/records/staff';
import { fetchBusinessUsers } from '../../sync/server/admin-calls';
import { type StaffFeedbackError, toStaffFeedbackError } from './staff-feedback';

export interface StaffDirectory {
  /** Undefined until it was loaded once; a load that fails leaves it as it was. */
  directory: StaffDirectoryResponse | undefined;
  isLoading: boolean;
  loadError: StaffFeedbackError | null;
  load: () => Promise<void>;
  /** Shows at once what the server has just taken. */
  change: (change: (directory: StaffDirectoryResponse) => StaffDirectoryResponse) => void;
}

/** The people and stores of the business, as the server has them: nothing of it is kept on the device. */
export function useStaffDirectory(): StaffDirectory {
  const [directory, setDirectory] = useState<StaffDirectoryResponse>();
  const [isLoading, setLoading] = useState(true);
  const [loadError, setLoadError] = useState<StaffFeedbackError | null>(null);
  const newestLoad = useRef(0);

  const load = useCallback(async () => {
    newestLoad.current += 1;
    const number = newestLoad.current;
    // A slow older answer must not bring back an old list.
    const isNewest = () => number === newestLoad.current;
    setLoading(true);
    setLoadError(null);
    try {
      const loaded = await fetchBusinessUsers();
      if (isNewest()) setDirectory(loaded);
    } catch (error) {
      if (isNewest()) setLoadError(toStaffFeedbackError(error, 'mobileBusinessUsers.feedback.loadError'));
    } finally {
      if (isNewest()) setLoading(false);
    }
  }, []);

  useEffect(() => {
    void load();
  }, [load]);

  const change = useCallback<StaffDirectory['change']>((apply) => {
    setDirectory((current) => current && apply(current));
  }, []);

  return { directory, isLoading, loadError, load, change };
}

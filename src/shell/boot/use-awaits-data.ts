import { useEffect, useState } from 'react';
import { whenScreenIsRead } from '../../ui/use-live-query';

/** The page is not shown before it has read what has come: until then it would say that there is none. */
export function useAwaitsData(areDataDue: boolean): boolean {
  const [awaitsData, setAwaitsData] = useState(areDataDue);
  if (areDataDue && !awaitsData) setAwaitsData(true);
  useEffect(() => {
    if (awaitsData && !areDataDue) return whenScreenIsRead(() => setAwaitsData(false), 5_000);
  }, [awaitsData, areDataDue]);
  return awaitsData;
}

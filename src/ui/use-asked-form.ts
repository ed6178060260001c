import { useEffect, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';

/** Goes along with a link to the screen of the form, which opens it there. */
export const askForForm = (name: string) => ({ askedForm: name });

/**
 * Opens the form that a link has asked for, once. The screen's data may come a moment after the screen: until then `open`
 * answers false.
 */
export function useAskedForm(open: (name: string) => boolean): void {
  const { key, pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const name: unknown = state?.askedForm;
  // The address still asks while it gives way to one that does not.
  const answeredKey = useRef<string>(null);
  useEffect(() => {
    if (typeof name !== 'string' || answeredKey.current === key || !open(name)) return;
    answeredKey.current = key;
    navigate({ pathname, search }, { replace: true, preventScrollReset: true });
  });
}

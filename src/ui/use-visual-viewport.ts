// The part of the window that the on-screen keyboard leaves free.
import { useEffect, useState } from 'react';

/** A cheap phone with its keyboard open has less: what is typed and found needs all of it. */
export const lowWindow = 480;

interface VisibleArea {
  top: number;
  height: number;
}

export function useVisualViewport(): VisibleArea {
  const [area, setArea] = useState(readVisibleArea);
  useEffect(() => {
    const update = () => {
      const next = readVisibleArea();
      setArea((now) => (now.top === next.top && now.height === next.height ? now : next));
    };
    const viewport = window.visualViewport;
    viewport?.addEventListener('resize', update);
    viewport?.addEventListener('scroll', update);
    window.addEventListener('resize', update);
    return () => {
      viewport?.removeEventListener('resize', update);
      viewport?.removeEventListener('scroll', update);
      window.removeEventListener('resize', update);
    };
  }, []);
  return area;
}

export function readVisibleArea(): VisibleArea {
  const viewport = window.visualViewport;
  return { top: viewport?.offsetTop ?? 0, height: viewport?.height ?? window.innerHeight };
}

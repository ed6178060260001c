import { type CSSProperties, useEffect, useId, useState } from 'react';
import { useLocale } from '../../ui/LocaleProvider';
import { BootGarment, BootWardrobeGradients } from './BootGarment';
import { BootHeader } from './BootHeader';
import './boot-rail.css';
import { type BootTextKey, translateBootText } from './boot-texts';
import { bootWardrobePalette } from './garments';
import { advanceRail, bootRailDoneProgress, bootRailSlotCount, emptyRail } from './rail-progress';

const bootRailQueueStepMs = 110;
const bootFlavorIntervalMs = 1800;

const bootFlavorKeys = [
  'boot.flavor.openRegister',
  'boot.flavor.priceTags',
  'boot.flavor.colors',
  'boot.flavor.sizes',
  'boot.flavor.stock',
  'boot.flavor.drafts',
  'boot.flavor.history',
  'boot.flavor.customers',
  'boot.flavor.payments',
  'boot.flavor.devices',
  'boot.flavor.offline',
  'boot.flavor.sign',
] as const satisfies readonly BootTextKey[];

const slots = Array.from({ length: bootRailSlotCount }, (_, slot) => slot);

const [woodLight, woodDark] = bootWardrobePalette.wood;
const woodColours = { '--wood-light': woodLight, '--wood-dark': woodDark } as CSSProperties;

const hangDelay = (queuePosition = 0) =>
  ({ '--hang-delay': `${queuePosition * bootRailQueueStepMs}ms` }) as CSSProperties;

export interface BootRailProps {
  status: string;
  detail: string | null;
  /** Left out while nobody knows how much is still to do. */
  progressValue?: number;
}

/** The shop is got ready: for every tenth of the way another garment hangs on the rail. */
export function BootRail({ status, detail, progressValue }: BootRailProps) {
  const { locale } = useLocale();
  const detailId = useId();
  const [rail, setRail] = useState(() => advanceRail(emptyRail, progressValue));
  const advancedRail = advanceRail(rail, progressValue);
  if (advancedRail !== rail) setRail(advancedRail);
  const { shownProgress, queuePositions } = advancedRail;

  const isDeterminate = progressValue !== undefined;
  const range = isDeterminate && { 'aria-valuemin': 0, 'aria-valuemax': 100, 'aria-valuenow': shownProgress };
  const stateOf = (slot: number) => {
    if (slot < queuePositions.length) return 'hung';
    return slot === queuePositions.length && !isDeterminate ? 'pending' : 'empty';
  };

  return (
    <main aria-busy="true" className="flex min-h-dvh flex-col bg-page">
      <BootWardrobeGradients />
      <BootHeader />

      <section
        aria-label={translateBootText(locale, 'boot.stageLabel')}
        data-done={shownProgress >= bootRailDoneProgress || undefined}
        className="boot-stage flex flex-1 flex-col justify-center gap-6 px-4 py-6 text-center"
      >
        <div
          role="progressbar"
          aria-label={translateBootText(locale, 'boot.progressLabel')}
          aria-valuetext={status}
          aria-describedby={detail === null ? undefined : detailId}
          {...range}
          className="boot-rack"
          style={woodColours}
        >
          <ol aria-hidden="true" className="boot-slots">
            {slots.map((slot) => (
              <li key={slot} data-state={stateOf(slot)} style={hangDelay(queuePositions[slot])}>
                <BootGarment slot={slot} empty={stateOf(slot) === 'empty'} className="boot-garment" />
              </li>
            ))}
          </ol>
        </div>
        <div className="grid gap-1">
          <h1 className="text-balance text-title">{translateBootText(locale, 'boot.heading')}</h1>
          <FlavorLine />
        </div>
      </section>

      <footer className="grid gap-2 bg-surface px-4 pt-4 pb-[calc(16px+env(safe-area-inset-bottom))] text-center">
        <div role="status" aria-live="polite" aria-atomic="true" className="min-h-17">
          <div key={status} className="grid animate-fade-in gap-1 motion-reduce:animate-none">
            <p className="text-balance font-semibold">{status}</p>
            {detail !== null && (
              <p id={detailId} className="text-balance text-ink-muted text-small">
                {detail}
              </p>
            )}
          </div>
        </div>
        <p className="text-ink-faint text-micro">{translateBootText(locale, 'boot.footer')}</p>
      </footer>
    </main>
  );
}

function FlavorLine() {
  const { locale } = useLocale();
  const [index, setIndex] = useState(0);
  const [isStill] = useState(() => matchMedia('(prefers-reduced-motion: reduce)').matches);

  useEffect(() => {
    if (isStill) return;
    const timer = setInterval(
      () => setIndex((shown) => (shown + 1) % bootFlavorKeys.length),
      bootFlavorIntervalMs,
    );
    return () => clearInterval(timer);
  }, [isStill]);

  const key = bootFlavorKeys[index] ?? bootFlavorKeys[0];
  return (
    <p
      key={`${locale} ${key}`}
      aria-hidden="true"
      className="min-h-11 animate-item-in text-balance text-ink-muted motion-reduce:animate-none"
    >
      {translateBootText(locale, key)}
    </p>
  );
}

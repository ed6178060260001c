import { type ReactNode, useId } from 'react';
import { formatNumber } from '../../domain/format/numbers';
import { BandHeading } from '../../ui/Band';
import { PackageIcon, StoreIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import type { CatalogLocationOption } from './catalog-location-options';

export interface LocationFilterGroupProps {
  title: string;
  icon: 'store' | 'warehouse';
  options: readonly CatalogLocationOption[];
  selectedLocationIds: ReadonlySet<string>;
  onToggle: (locationId: string, isSelected: boolean) => void;
}

export function LocationFilterGroup({
  title,
  icon,
  options,
  selectedLocationIds,
  onToggle,
}: LocationFilterGroupProps) {
  const { locale } = useLocale();
  const headingId = useId();
  if (options.length === 0) return null;
  const Icon = icon === 'store' ? StoreIcon : PackageIcon;
  return (
    <section aria-labelledby={headingId} className="-mx-4">
      <BandHeading id={headingId} level={3} note={formatNumber(options.length, locale)}>
        <span className="flex items-center gap-2">
          <Icon className="size-4.5 text-ink-muted" />
          {title}
        </span>
      </BandHeading>
      {options.map(({ id, label }) => (
        <CheckboxRow
          key={id}
          isChecked={selectedLocationIds.has(id)}
          onChange={(isSelected) => onToggle(id, isSelected)}
        >
          {label}
        </CheckboxRow>
      ))}
    </section>
  );
}

export interface CheckboxRowProps {
  isChecked: boolean;
  /** Some of what the box stands for are chosen. */
  isPartly?: boolean;
  /** Stands at the right end. */
  note?: ReactNode;
  onChange: (isChecked: boolean) => void;
  children: ReactNode;
}

export function CheckboxRow({ isChecked, isPartly = false, note, onChange, children }: CheckboxRowProps) {
  return (
    <label className="flex min-h-12 cursor-pointer items-center gap-3 border-t border-line px-4 py-2 transition-colors active:bg-sunken">
      <input
        type="checkbox"
        ref={(box) => {
          if (box) box.indeterminate = isPartly;
        }}
        checked={isChecked}
        onChange={(event) => onChange(event.target.checked)}
        className="size-5 shrink-0 accent-action"
      />
      <span className="min-w-0 flex-1 font-medium wrap-anywhere">{children}</span>
      {note && <span className="text-small text-ink-muted">{note}</span>}
    </label>
  );
}

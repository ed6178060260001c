// The look of fields, buttons and message boxes as class names, for elements that are not one of our widgets.

/** Joins class names; a condition that does not hold adds none. */
export function classNames(...names: unknown[]): string {
  return names.filter((name) => typeof name === 'string' && name !== '').join(' ');
}

/** A section card. In a sheet, which insets its content, bands reach the edges again and are parted by page. */
export const bandStyle =
  'mb-2 bg-surface sm:overflow-clip sm:rounded-toast ' +
  'in-sheet:-mx-4 in-sheet:mb-0 in-sheet:rounded-none in-sheet:not-last:border-b-8 in-sheet:not-last:border-b-page';

export const fieldInputStyle =
  'block min-h-12 w-full min-w-0 rounded-field border border-line-strong bg-sunken px-3.5 text-body text-ink ' +
  'placeholder:text-ink-faint transition-[border-color,box-shadow] ' +
  'aria-invalid:border-danger aria-invalid:shadow-[inset_0_0_0_0.5px_var(--color-danger)] ' +
  'focus:border-action focus:shadow-[inset_0_0_0_0.5px_var(--color-action),0_0_0_3px_var(--color-ring)] focus:outline-none ' +
  'aria-invalid:focus:shadow-[inset_0_0_0_0.5px_var(--color-danger),0_0_0_3px_var(--color-ring)] ' +
  'disabled:border-disabled disabled:bg-disabled disabled:text-on-disabled disabled:placeholder:text-on-disabled';

export const fieldLabelStyle = 'block text-small font-medium text-ink';

/** With large text the sides give way, so that two buttons still stand side by side. */
const buttonStyle =
  'relative inline-flex min-h-(--button-height,3rem) items-center justify-center gap-2 rounded-full border-[1.5px] px-[max(6.5px,30.5px-0.75rem)] py-1.5 text-center text-body text-balance ' +
  'transition-[scale,color,background-color,border-color] active:not-disabled:not-aria-busy:scale-[0.97] ' +
  'aria-busy:cursor-progress disabled:border-disabled disabled:bg-disabled disabled:text-on-disabled disabled:shadow-none';

export const primaryButtonStyle = `${buttonStyle} border-transparent bg-action font-semibold text-on-action active:not-aria-busy:bg-action-pressed`;

export const secondaryButtonStyle = `${buttonStyle} border-line-strong bg-surface font-semibold text-ink hover:not-disabled:border-action`;

export const dangerButtonStyle = `${buttonStyle} border-transparent bg-danger-fill font-semibold text-on-danger active:not-aria-busy:bg-danger-pressed`;

export const ghostButtonStyle = `${buttonStyle} border-line-strong font-medium text-ink-muted`;

/** A button without ground or border («Изменить»). */
export const textButtonStyle =
  'relative inline-flex min-h-11 min-w-11 items-center justify-center gap-2 rounded-full text-body font-medium text-action-ink ' +
  'transition-[scale,color] active:not-disabled:not-aria-busy:scale-[0.97] disabled:text-on-disabled';

/** A button of the top band, and its icon: several share one row, so large text must not push any of them out. */
export const topBandButtonStyle =
  'focus-inside relative inline-flex size-[44px] shrink-0 items-center justify-center rounded-full ' +
  'transition-[scale] active:not-disabled:scale-[0.97]';
export const topBandIconStyle = 'size-[min(1.375rem,6.5vw)]';

export interface ChipLook {
  chosen?: boolean;
  /** On the page a chip is white, on a band grey. */
  onPage?: boolean;
}

/** The colours of a chip, also for one that is put together of several buttons. */
export function chipStyle({ chosen = false, onPage = false }: ChipLook): string {
  return classNames(
    'inline-flex items-center justify-center rounded-full border-[1.5px] font-medium transition-[scale,color,background-color,border-color]',
    chosen && 'border-action bg-action-tint text-action-ink',
    !chosen && 'border-transparent text-ink',
    !chosen && (onPage ? 'bg-surface' : 'bg-sunken'),
  );
}

const messageBoxStyle = 'rounded-field p-3 text-small';

export const errorBoxStyle = `${messageBoxStyle} bg-danger-tint text-danger`;
export const successBoxStyle = `${messageBoxStyle} bg-success-tint text-success`;
export const warningBoxStyle = `${messageBoxStyle} bg-warning-tint text-warning`;
export const infoBoxStyle = `${messageBoxStyle} bg-info-tint text-info`;

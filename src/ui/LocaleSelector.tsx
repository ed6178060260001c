import { supportedUiLocales, type UiLocale } from '../domain/text/translate';
import { Choice } from './Choice';
import { useLocale } from './LocaleProvider';
import { fieldLabelStyle } from './styles';

/** On the coloured band the chosen language is dark and the track disappears, so the choice's colours are remapped. */
const bandColours =
  '[--color-sunken:transparent] [--color-ink-muted:var(--color-on-band)] [--color-action:var(--color-inverse)] ' +
  '[--color-action-tint:var(--color-inverse)] [--color-action-ink:var(--color-on-inverse)]';

export interface LocaleSelectorProps {
  /** Before the sign-in the selector stands on the band, in the settings on a page. */
  variant: 'auth' | 'preferences';
  showLegend?: boolean;
  onLocaleSelected?: (locale: UiLocale) => void;
}

export function LocaleSelector({ variant, showLegend = false, onLocaleSelected }: LocaleSelectorProps) {
  const { locale, setLocale, t } = useLocale();
  const legend = t('locale.selectorLabel');
  return (
    <div className="grid gap-1">
      {showLegend && (
        <span aria-hidden="true" className={fieldLabelStyle}>
          {legend}
        </span>
      )}
      <Choice
        label={legend}
        className={variant === 'auth' ? bandColours : undefined}
        options={supportedUiLocales.map((option) => ({
          value: option,
          label: <span lang={option}>{t(`locale.option.${option}`)}</span>,
        }))}
        value={locale}
        onChange={(chosen) => {
          setLocale(chosen);
          onLocaleSelected?.(chosen);
        }}
      />
    </div>
  );
}

import { useLocale } from '../../ui/LocaleProvider';
import { BootMark } from './BootMark';
import { productWordmark, translateBootText } from './boot-texts';

export function BootHeader() {
  const { locale } = useLocale();
  return (
    <header className="flex items-center gap-3 bg-band px-4 pt-[calc(12px+env(safe-area-inset-top))] pb-3 text-on-band">
      <BootMark className="size-9 shrink-0" />
      <div>
        <p className="text-heading lowercase">{productWordmark}</p>
        <p className="text-small">{translateBootText(locale, 'boot.brandDetail')}</p>
      </div>
    </header>
  );
}

import { useLocale } from '../ui/LocaleProvider';
import { BootRail } from './boot/BootRail';
import { translateBootText } from './boot/boot-texts';

export function RouteLoadingFallback() {
  const { locale } = useLocale();
  return <BootRail status={translateBootText(locale, 'boot.progress.complete.detail')} detail={null} />;
}

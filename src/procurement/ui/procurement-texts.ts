import { translatorOf } from '../../domain/text/translate';
import { procurementMessagesRu } from './procurement-texts.ru';
import { procurementMessagesUzLatn } from './procurement-texts.uz';

export type ProcurementTextKey = keyof typeof procurementMessagesRu;

export const translateProcurementText = translatorOf({
  ru: procurementMessagesRu,
  'uz-Latn': procurementMessagesUzLatn,
});

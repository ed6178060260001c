import type { pushMessagesRu } from './push-texts.ru';

export const pushMessagesUzLatn: Record<keyof typeof pushMessagesRu, string> = {
  'mobileAndroidPush.channel.sellerSales.name': 'Sotuvchilar savdosi',
  'mobileAndroidPush.channel.sellerSales.description': 'Sotuvchilar rasmiylashtirgan yangi savdolar.',
};

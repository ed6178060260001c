export const pushMessagesRu = {
  'mobileAndroidPush.channel.sellerSales.name': 'Продажи продавцов',
  'mobileAndroidPush.channel.sellerSales.description': 'Новые продажи, оформленные продавцами.',
} as const;

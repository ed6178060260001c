import { z } from 'zod';
import { translatorOf } from '../../domain/text/translate';
import { readErrorMessage, readJsonResponse } from '../../platform/http';
import { loadPushPlugin } from '../../platform/native-shell';
import { authorizedApiFetch } from '../../sync/server/authorized-request';
import { readStoredUiLocale } from '../../ui/locale-choice';
import { pushMessagesRu } from './push-texts.ru';
import { pushMessagesUzLatn } from './push-texts.uz';

/** Raised on the window when a notice is tapped; its detail names the route to open. */
export const pushNotificationOpenEvent = 'quillet:push-notification-open';

/** The body of the registration request. */
export interface PushDeviceRegistration {
  installationId: string;
  platform: 'android';
  token: string;
  appVersionCode: number;
}

const registrationReplySchema = z.object({
  ok: z.literal(true),
  /** False while the server has no push service to send through. */
  serverConfigured: z.boolean(),
});

export type PushDeviceRegistrationReply = z.infer<typeof registrationReplySchema>;

export function isPushPermissionGranted(permission: { receive: string }): boolean {
  return permission.receive === 'granted';
}

export async function registerPushDevice(
  registration: PushDeviceRegistration,
): Promise<PushDeviceRegistrationReply> {
  const response = await authorizedApiFetch('/api/push/devices/register', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(registration),
  });
  if (!response.ok) {
    throw new Error(await readErrorMessage(response, 'Не удалось подключить устройство к уведомлениям.'));
  }
  return registrationReplySchema.parse(await readJsonResponse(response));
}

/** Android shows the channel's name in its settings, in the language that the phone's user has chosen here. */
export async function createSellerSalesChannel(): Promise<void> {
  const locale = readStoredUiLocale();
  const { PushNotifications } = await loadPushPlugin();
  await PushNotifications.createChannel({
    id: 'seller-sales',
    name: translatePushText(locale, 'mobileAndroidPush.channel.sellerSales.name'),
    description: translatePushText(locale, 'mobileAndroidPush.channel.sellerSales.description'),
    importance: 4,
    visibility: 0,
    vibration: true,
  });
}

const translatePushText = translatorOf({ ru: pushMessagesRu, 'uz-Latn': pushMessagesUzLatn });

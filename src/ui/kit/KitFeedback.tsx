// What the app answers: message boxes, notices, loading, sheets, the summary bar.
import { useState } from 'react';
import { Alert } from '../Alert';
import { Badge } from '../Badge';
import { Band } from '../Band';
import { BottomSheet } from '../BottomSheet';
import { Button } from '../Button';
import { Field } from '../Field';
import { DetailLoadingState, ListLoadingState } from '../loading';
import { Money } from '../Money';
import { Spinner } from '../Spinner';
import { SummaryBar } from '../SummaryBar';
import { useToast } from '../toasts';
import { useWords } from './use-words';

export function KitFeedback() {
  const w = useWords();
  return (
    <>
      <Band title={w('Сообщения', 'Xabarlar')} padded>
        <div className="grid gap-2">
          <Alert
            action={
              <Button look="secondary" compact>
                {w('Оставить текущую цену', 'Hozirgi narxni qoldirish')}
              </Button>
            }
          >
            {w(
              'Не удалось сохранить цену. Попробуйте ещё раз.',
              'Narxni saqlab boʻlmadi. Qayta urinib koʻring.',
            )}
          </Alert>
          <Alert tone="warning">
            {w(
              'В магазине не хватает. Сначала перенесите товар со склада.',
              'Doʻkonda yetmaydi. Avval tovarni ombordan koʻchiring.',
            )}
          </Alert>
          <Alert tone="success">{w('Оплата записана.', 'Toʻlov yozildi.')}</Alert>
          <Alert tone="info">{w('Ждёт отправки на сервер.', 'Serverga yuborilishi kutilmoqda.')}</Alert>
          <span className="flex items-center gap-2 text-ink-muted">
            <Spinner /> {w('Загружаем…', 'Yuklanmoqda…')}
          </span>
        </div>
      </Band>
      <ToastButtons />
      <SheetButtons />
      <ListLoadingState
        rows={2}
        title={w('Загружаем день', 'Kun yuklanmoqda')}
        detail={w('Собираем продажи и оплаты.', 'Savdolar va toʻlovlar yigʻilmoqda.')}
      />
      <DetailLoadingState
        title={w('Загружаем клиента', 'Mijoz yuklanmoqda')}
        detail={w('Читаем историю и долг.', 'Tarix va qarz oʻqilmoqda.')}
      />
      <SummaryBar
        label={
          <>
            {w('Итого · 56 шт.', 'Jami · 56 dona')} <Badge small>{w('ОПТ', 'ULG')}</Badge>
          </>
        }
        total={<Money size="title">{w('11 140 000 сум', '11 140 000 soʻm')}</Money>}
        action={<Button>{w('Оформить продажу', 'Savdoni yozish')}</Button>}
      />
    </>
  );
}

function ToastButtons() {
  const w = useWords();
  const toast = useToast();
  const undo = { label: w('Отменить', 'Ortga qaytarish'), onClick: () => undefined };
  return (
    <Band title={w('Уведомления', 'Bildirishnomalar')} padded>
      <div className="flex flex-wrap gap-2">
        <Button
          look="secondary"
          onClick={() =>
            toast.success(w('Оплата записана', 'Toʻlov yozildi'), {
              description: w('Долг клиента уменьшился.', 'Mijozning qarzi kamaydi.'),
            })
          }
        >
          {w('Успех', 'Muvaffaqiyat')}
        </Button>
        <Button
          look="secondary"
          onClick={() =>
            toast.info(
              w('Товар «Kids Soft / Розовый / 6-10» убран', '«Kids Soft / Pushti / 6-10» olib tashlandi'),
              { action: undo },
            )
          }
        >
          {w('С отменой', 'Qaytarish bilan')}
        </Button>
        <Button
          look="secondary"
          onClick={() => toast.error(w('Не удалось отправить чек', 'Chekni yuborib boʻlmadi'))}
        >
          {w('Ошибка', 'Xato')}
        </Button>
      </div>
    </Band>
  );
}

function SheetButtons() {
  const w = useWords();
  const [open, setOpen] = useState<'none' | 'checkout' | 'confirm' | 'both'>('none');
  const confirm = (
    <BottomSheet
      compact
      title={w('Удалить расход?', 'Xarajat oʻchirilsinmi?')}
      description={w('Сумма вернётся в кассу.', 'Summa kassaga qaytadi.')}
      descriptionMode="visible"
      onClose={() => setOpen(open === 'both' ? 'checkout' : 'none')}
      footer={
        <>
          <Button look="secondary">{w('Закрыть', 'Yopish')}</Button>
          <Button look="danger">{w('Удалить', 'Oʻchirish')}</Button>
        </>
      }
    />
  );
  return (
    <Band title={w('Листы', 'Oynalar')} padded>
      <div className="flex flex-wrap gap-2">
        <Button look="secondary" onClick={() => setOpen('checkout')}>
          {w('Оформление', 'Rasmiylashtirish')}
        </Button>
        <Button look="secondary" onClick={() => setOpen('confirm')}>
          {w('Подтверждение', 'Tasdiqlash')}
        </Button>
      </div>
      {(open === 'checkout' || open === 'both') && (
        <BottomSheet
          fullScreen
          title={w('Оформить продажу', 'Savdoni rasmiylashtirish')}
          description={w('Проверьте чек и оплату.', 'Chek va toʻlovni tekshiring.')}
          onClose={() => setOpen('none')}
          footer={
            <>
              <div>
                <div className="text-small text-ink-muted">{w('Сейчас', 'Hozir')}</div>
                <Money size="title">{w('5 000 000 сум', '5 000 000 soʻm')}</Money>
              </div>
              <Button onClick={() => setOpen('both')}>{w('Провести', 'Rasmiylashtirish')}</Button>
            </>
          }
        >
          <Band title={w('Чек', 'Chek')} padded>
            <Field label={w('Заметка', 'Izoh')} />
          </Band>
          <Band title={w('Оплата', 'Toʻlov')} padded>
            <Field
              label={w('Получатель перевода', 'Oʻtkazma oluvchisi')}
              placeholder={w('Необязательно', 'Ixtiyoriy')}
            />
          </Band>
        </BottomSheet>
      )}
      {(open === 'confirm' || open === 'both') && confirm}
    </Band>
  );
}

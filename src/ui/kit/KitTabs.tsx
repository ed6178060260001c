// Tabs in their three looks, and chips that go on beyond the edge.
import { ClipboardList, PackageCheck, Truck, Users } from 'lucide-react';
import { useState } from 'react';
import { Band } from '../Band';
import { Chip } from '../Choice';
import { ScrollRow } from '../ScrollRow';
import { TabPanel, TabStrip } from '../TabStrip';
import { useWords } from './use-words';

export function KitTabs() {
  const w = useWords();
  const [section, setSection] = useState('purchases');
  const [state, setState] = useState('active');
  const [report, setReport] = useState('sales');
  const [supplier, setSupplier] = useState(0);
  const suppliers = [
    w('Все поставщики', 'Barcha yetkazib beruvchilar'),
    w('Фабрика «Хун Ша»', '«Xun Sha» fabrikasi'),
    w('Айгуль эже, Дордой', 'Aygul eje, Doʻrdoy'),
    w('Чэнь, Иу', 'Chen, Iu'),
  ];
  return (
    <Band title={w('Вкладки', 'Boʻlimlar')}>
      <TabStrip
        id="kit-sections"
        look="sections"
        label={w('Разделы закупа', 'Xarid boʻlimlari')}
        tabs={[
          {
            value: 'receiving',
            label: w('К приёмке', 'Qabul'),
            count: 7,
            icon: <PackageCheck className="size-6" />,
          },
          {
            value: 'purchases',
            label: w('Все закупы', 'Xaridlar'),
            count: 9,
            icon: <ClipboardList className="size-6" />,
          },
          { value: 'cargo', label: w('Карго', 'Kargo'), count: 2, icon: <Truck className="size-6" /> },
          {
            value: 'suppliers',
            label: w('Поставщики', 'Yetkazib beruvchilar'),
            count: 0,
            icon: <Users className="size-6" />,
          },
        ]}
        value={section}
        onChange={setSection}
      />
      <TabPanel id="kit-sections" value={section} className="border-t border-line">
        <TabStrip
          label={w('Состояние закупа', 'Xarid holati')}
          tabs={[
            { value: 'active', label: w('В пути', 'Yoʻlda'), count: 4 },
            { value: 'part', label: w('Частично получено', 'Qisman qabul qilindi'), count: 12 },
            { value: 'closed', label: w('Закрытые', 'Yopilgan'), count: 5 },
            { value: 'archived', label: w('Архив', 'Arxiv'), count: 0 },
          ]}
          value={state}
          onChange={setState}
        />
        <ScrollRow chosen={String(supplier)} className="gap-2 px-4 py-2">
          {suppliers.map((name, index) => (
            <Chip
              key={name}
              chosen={index === supplier}
              className="shrink-0"
              onClick={() => setSupplier(index)}
            >
              {name}
            </Chip>
          ))}
        </ScrollRow>
      </TabPanel>
      <TabStrip
        look="grid"
        label={w('Разделы отчёта', 'Hisobot boʻlimlari')}
        tabs={[
          { value: 'sales', label: w('Продажи', 'Savdolar'), count: 82 },
          { value: 'settlements', label: w('Погашения', 'Toʻlovlar'), count: 7 },
          { value: 'expenses', label: w('Расходы', 'Xarajatlar'), count: 6 },
          { value: 'products', label: w('Товары, шт.', 'Tovarlar, dona'), count: 412 },
          { value: 'movements', label: w('Склад', 'Ombor'), count: '—' },
          { value: 'stock', label: w('Дефицит', 'Kamomad'), count: 0 },
        ]}
        value={report}
        onChange={setReport}
        className="px-4 py-3"
      />
    </Band>
  );
}

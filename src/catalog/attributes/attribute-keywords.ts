// Parts of words by which a garment tells what it is, in Russian, Uzbek and English, tried from the top.
// A space stands for the start or the end of a word: "лето" alone would also be found in "фиолетовый".
import type { GarmentType, Season } from '../../domain/records/products';

export type KeywordTable<Value> = readonly (readonly [value: Value, stems: readonly string[]])[];

export const seasonKeywordTable: KeywordTable<Season> = [
  [
    'winter',
    [
      ...['зимн', 'зима', 'winter', 'qish', ' мех ', 'мехов', 'moʻyna', ' fur ', 'флис', 'fleece', 'утепл'],
      ...[' тепл', 'warm', 'issiq', 'шерст', 'wool', 'кашемир', 'cashmere', 'подклад', ' пух', 'puffer'],
    ],
  ],
  [
    'summer',
    [
      ...[' лето', ' летн', 'yozgi', ' лен ', ' лён ', 'льнян', 'linen', ' хб ', 'хлопк', 'хлопок', 'paxta'],
      ...['cotton', 'холодок', 'муслин', 'muslin', ' капри ', 'capri', 'кюлот', 'culotte', ' майка', 'бридж'],
      ...['шорт', 'short'],
    ],
  ],
  [
    'demi',
    [
      ...['демисез', 'demi', 'весн', 'spring', 'осен', 'autumn', ' kuz ', 'bahor', 'велюр', 'велвет'],
      ...['velour', 'velvet', 'бархат', 'рубчик'],
    ],
  ],
];

/** The order decides where names overlap: a sports suit is a suit, a sweatshirt no shirt. */
export const garmentTypeKeywordTable: KeywordTable<GarmentType> = [
  ['jeans', ['джинсы', ' джинс ', 'jeans']],
  ['shorts', ['шорт', 'shortik', ' shorts']],
  [
    'pants',
    [
      ...['брюк', ' штан', ' shim', 'pants', 'trouser', 'чинос', 'джогер', 'jogger', ' капри ', 'capri'],
      ...['кюлот', 'culotte'],
    ],
  ],
  ['hoodie', ['sweatshirt', 'sweat shirt']],
  ['tshirt', ['футболк', ' поло ', 'tshirt', 't shirt', 'futbolk', ' polo ']],
  ['shirt', ['рубаш', 'сорочк', 'koʻylak', 'kuylak', 'shirt']],
  ['puffer', ['пуховик', 'puxovik', 'puffer', 'парка', 'parka']],
  ['jacket', ['куртк', 'kurtka', 'jacket', 'ветровк', 'бомбер', 'bomber', 'анорак']],
  ['coat', ['пальто', 'palto', ' coat', 'плащ', 'тренч', 'trench']],
  ['blazer', ['пиджак', 'pidjak', 'blazer', 'жакет']],
  ['suit', [' костюм ', ' костюмы ', 'kostyum', ' suit']],
  ['hoodie', ['худи', 'толстовк', 'hoodie', 'свитшот', 'батник', 'batnik']],
  ['sweater', ['свитер', 'sviter', 'джемпер', 'кофт', 'кардиган', 'пуловер', 'sweater', 'cardigan']],
  ['dress', ['плать', ' dress', 'сарафан', 'sarafan']],
  ['skirt', ['юбк', 'yubka', 'skirt']],
  ['vest', ['жилет', 'jilet', ' vest']],
  ['underwear', [' бель', 'термобель', 'трус', 'ich kiyim', 'underwear']],
  ['socks', ['носк', 'носок', 'paypoq', ' sock']],
  ['pajamas', ['пижам', 'pijama', 'pyjama']],
  ['overalls', ['комбинезон', 'kombinezon', 'overall']],
  ['tracksuit', ['спортив', 'тренировоч', 'trening', 'tracksuit', ' sport']],
  ['headwear', ['шапк', 'кепк', 'бейсболк', ' cap ', ' hat ', 'shapka', 'панам']],
  ['accessories', ['перчатк', 'шарф', 'ремень', 'ремн', 'qoʻlqop', 'sharf']],
];

/** Words of the cloth: they make jeans of trousers, but a denim jacket stays a jacket. */
export const denimWords: readonly string[] = ['джинсов', 'denim', 'jins'];

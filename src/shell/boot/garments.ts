// The wardrobe of the boot rail as data. Each picture is drawn on a 72 × 128 canvas and hangs from its top.

export const bootGarmentKinds = [
  'tee',
  'trousers',
  'dress',
  'shirt',
  'jeans',
  'blazer',
  'skirt',
  'hoodie',
  'coat',
  'sweater',
] as const;
export type BootGarmentKind = (typeof bootGarmentKinds)[number];

/** Each tone runs from its first colour at the top left to its second at the bottom right. */
export const bootWardrobePalette = {
  wood: ['#d4ad80', '#a67c4f'],
  navy: ['#445876', '#22304a'],
  'navy-deep': ['#2b3a55', '#1a2438'],
  khaki: ['#c9a373', '#a47c4e'],
  'khaki-deep': ['#8f6b43', '#7a5a38'],
  sage: ['#93b09c', '#6d8d78'],
  'sage-deep': ['#5d7a68', '#4d6757'],
  cream: ['#fbf5e8', '#e8dbc2'],
  denim: ['#52678c', '#34455f'],
  'denim-deep': ['#2c3b53', '#22304a'],
  rose: ['#d6a49f', '#b57e77'],
  'rose-deep': ['#a56d66', '#8e5b55'],
  camel: ['#d6b28a', '#b68d5c'],
  'camel-deep': ['#9d7448', '#85613b'],
} as const satisfies Record<string, readonly [from: string, to: string]>;
export type BootWardrobeTone = keyof typeof bootWardrobePalette;

export const plainHanger =
  'M36 22v-4c0-3 5-3.5 5-8.5a5 5 0 0 0-10 0M36 22 17.5 35.5q-2.5 2.5 1 2.5h35q3.5 0 1-2.5z';
export const clipHanger = `${plainHanger}M21 36v8M51 36v8`;

export interface BootFabric {
  fill: BootWardrobeTone | `#${string}`;
  path: string;
}

/** Seams are lines, shades are areas; a button is a line without length, which its round ends make a dot. */
export interface BootGarmentDetail {
  look: 'light-seam' | 'dark-seam' | 'stitch' | 'shade' | 'button' | 'brass-button';
  path: string;
}

export interface BootGarmentPicture {
  hanger: typeof plainHanger | typeof clipHanger;
  fabrics: readonly BootFabric[];
  details: readonly BootGarmentDetail[];
}

export const bootGarmentArt: Readonly<Record<BootGarmentKind, BootGarmentPicture>> = {
  tee: {
    hanger: plainHanger,
    fabrics: [
      {
        fill: 'navy',
        path: 'M25 26c3 9 19 9 22 0l11 4 12 22-11 6-4-6v42q-19 4-38 0V52l-4 6-11-6 12-22z',
      },
    ],
    details: [
      { look: 'light-seam', path: 'M22.5 27c4 12 23 12 27 0' },
      { look: 'light-seam', path: 'm4 49.5 11 5.5M68 49.5 57 55' },
      { look: 'shade', path: 'M44 60q3 18-1 35.6 6-.3 12-1.6V52q-5 6-11 8z' },
    ],
  },
  trousers: {
    hanger: plainHanger,
    fabrics: [
      { fill: 'khaki', path: 'M20 38h32l5 83H40l-4-54-4 54H15z' },
      { fill: 'khaki-deep', path: 'M20 36h32l.5 8h-33z' },
    ],
    details: [
      { look: 'dark-seam', path: 'M27 52l-2.5 68M45 52l2.5 68' },
      { look: 'dark-seam', path: 'M15.5 115h17M39.5 115h17' },
    ],
  },
  dress: {
    hanger: plainHanger,
    fabrics: [
      {
        fill: 'sage',
        path: 'M26 26c2 13 18 13 20 0l9 4 5 13-8 4q-3 8-2 15c3 22 11 40 17 56q-31 9-62 0c6-16 14-34 17-56q1-7-2-15l-8-4 5-13z',
      },
    ],
    details: [
      { look: 'light-seam', path: 'M23.5 27c3 16 22 16 25 0' },
      { look: 'light-seam', path: 'M22 62q14 4 28 0' },
      { look: 'shade', path: 'M30 66q-2 30-11 55l9 1.8Q33 95 30 66zM42 66q2 30 9 56l7-1.6Q46 95 42 66z' },
    ],
  },
  shirt: {
    hanger: plainHanger,
    fabrics: [
      {
        fill: 'cream',
        path: 'M25 26h22l11 5q6 3 7 15l4 42-9 2-5-37v48q-19 4-38 0V53l-5 37-9-2 4-42q1-12 7-15z',
      },
      { fill: '#fffaf0', path: 'M25 23 36 35l-9 9-7-15zM47 23 36 35l9 9 7-15z' },
    ],
    details: [
      { look: 'dark-seam', path: 'M32.5 40v62.5M39.5 40v62.5' },
      { look: 'dark-seam', path: 'm3.6 81 9 2M68.4 81l-9 2' },
      { look: 'button', path: 'M36 49h0M36 63h0M36 77h0M36 91h0' },
    ],
  },
  jeans: {
    hanger: clipHanger,
    fabrics: [
      { fill: 'denim', path: 'M16 42h40l3 78H39.5L36 72l-3.5 48H13z' },
      { fill: 'denim-deep', path: 'M16 42h40l.4 8H15.6zM13.2 113h19.8l-.5 7H13zM39 113h19.8l.2 7H39.5z' },
    ],
    details: [
      { look: 'light-seam', path: 'M22 43v8M36 43v8M50 43v8' },
      { look: 'stitch', path: 'M16.5 62q10 0 11-10M55.5 62q-10 0-11-10' },
      { look: 'stitch', path: 'M36 52v13q0 5-5 5' },
      { look: 'dark-seam', path: 'M24 70l-1 42M48 70l1 42' },
    ],
  },
  blazer: {
    hanger: plainHanger,
    fabrics: [
      {
        fill: 'navy',
        path: 'M24 25 36 63l12-38 11 5q6 3 7 15l4 43-10 2-4-35v41q0 6-8 6-9 0-12-9-3 9-12 9-8 0-8-6V55l-4 35-10-2 4-43q1-12 7-15z',
      },
      { fill: 'navy-deep', path: 'm24 25-6 17 6 3-3 4 15 19V63zM48 25l6 17-6 3 3 4-15 19V63z' },
    ],
    details: [
      { look: 'light-seam', path: 'M36 68v25M20 82h10M42 82h10M47 60h6' },
      { look: 'brass-button', path: 'M33 74h0' },
      { look: 'shade', path: 'M56 55q-3 20 0 41v-8z' },
    ],
  },
  skirt: {
    hanger: clipHanger,
    fabrics: [
      { fill: 'rose', path: 'M19 42h34q4 32 13 56-30 10-60 0 9-24 13-56z' },
      { fill: 'rose-deep', path: 'M19 42h34l1 9H18z' },
    ],
    details: [
      { look: 'shade', path: 'M28 51q-1 28-9 50l9 1.8q4-24 0-51.8zM44 51q1 28 9 50l-9 1.8q-4-24 0-51.8z' },
    ],
  },
  hoodie: {
    hanger: plainHanger,
    fabrics: [
      {
        fill: 'sage-deep',
        path: 'M23 28h26l9 4q7 4 8 16l3 42-10 2-4-36v44q-19 4-38 0V56l-4 36-10-2 3-42q1-12 8-16z',
      },
      { fill: 'sage', path: 'M36 53C24 49 17 40 20 30q3-9 16-9t16 9c3 10-4 19-16 23z' },
      { fill: 'sage-deep', path: 'M36 47c-8-3-12-9-10-15q2-5 10-5t10 5c2 6-2 12-10 15z' },
    ],
    details: [
      { look: 'light-seam', path: 'M26 74h20l5 17H21z' },
      { look: 'light-seam', path: 'M31 50v14M41 50v12' },
      { look: 'light-seam', path: 'M17 95q19 4 38 0' },
    ],
  },
  coat: {
    hanger: plainHanger,
    fabrics: [
      {
        fill: 'camel',
        path: 'M24 25h24l11 5q6 3 7 15l4 45-10 2-4-36 4 64q-24 6-48 0l4-64-4 36-10-2 4-45q1-12 7-15z',
      },
      {
        fill: 'camel-deep',
        path: 'm24 24 12 28-6 4-14-17 5-13zM48 24 36 52l6 4 14-17-5-13zM15.5 70h41l.5 7H15z',
      },
    ],
    details: [
      { look: 'dark-seam', path: 'M36 54v16M36 77v45' },
      { look: 'light-seam', path: 'M32 68.5h8v10h-8z' },
      { look: 'button', path: 'M29 62h0M43 62h0M29 86h0M43 86h0' },
      { look: 'shade', path: 'M47 78q-1 24 3 43.6l10-1.6-2.7-43z' },
    ],
  },
  sweater: {
    hanger: plainHanger,
    fabrics: [
      {
        fill: 'rose',
        path: 'M25 26c3 8 19 8 22 0l11 5q7 3 8 15l4 40-11 3-4-33v40q-19 4-38 0V56l-4 33-11-3 4-40q1-12 8-15z',
      },
      {
        fill: 'rose-deep',
        path: 'M25 26c3 8 19 8 22 0l4 2c-4 14-26 14-30 0zM17 88q19 4 38 0v9q-19 4-38 0z',
      },
    ],
    details: [
      { look: 'light-seam', path: 'M22 90v7M27 91v7M31.5 91.5v7M36 91.5v7M40.5 91.5v7M45 91v7M50 90v7' },
      { look: 'dark-seam', path: 'm3 78 10.5 2.5M69 78l-10.5 2.5' },
    ],
  },
};

import type { SVGAttributes } from 'react';
import {
  type BootFabric,
  type BootGarmentDetail,
  type BootWardrobeTone,
  bootGarmentArt,
  bootGarmentKinds,
  bootWardrobePalette,
  plainHanger,
} from './garments';

const toneIdOf = (tone: string) => `boot-tone-${tone}`;

function paintOf(fill: BootFabric['fill']): string {
  return fill.startsWith('#') ? fill : `url(#${toneIdOf(fill)})`;
}

const detailLooks: Record<BootGarmentDetail['look'], SVGAttributes<SVGPathElement>> = {
  'light-seam': { stroke: '#fff', strokeOpacity: 0.5 },
  'dark-seam': { stroke: '#3a2a18', strokeOpacity: 0.4 },
  stitch: { stroke: '#e8a350', strokeDasharray: '2.5 1.5' },
  shade: { fill: '#09111f', fillOpacity: 0.13 },
  button: { stroke: '#6b4a2b', strokeWidth: 3.6 },
  'brass-button': { stroke: '#e8a350', strokeWidth: 4.4 },
};

export interface BootGarmentProps {
  slot: number;
  empty: boolean;
  className?: string;
}

export function BootGarment({ slot, empty, className }: BootGarmentProps) {
  const kind = bootGarmentKinds[slot % bootGarmentKinds.length] ?? 'tee';
  const { hanger, fabrics, details } = bootGarmentArt[kind];
  return (
    <svg viewBox="0 0 72 128" fill="none" strokeLinecap="round" aria-hidden="true" className={className}>
      <path d={empty ? plainHanger : hanger} className="boot-hanger" strokeWidth={2} strokeLinejoin="round" />
      {!empty && (
        <g className="boot-cloth">
          {fabrics.map(({ fill, path }) => (
            <path key={path} d={path} fill={paintOf(fill)} className="boot-fabric" />
          ))}
          {details.map(({ look, path }) => (
            <path key={path} d={path} strokeWidth={1.1} {...detailLooks[look]} />
          ))}
        </g>
      )}
    </svg>
  );
}

/** Drawn once beside the garments, which all refer to it. It must not be `display: none`, or they lose their paint. */
export function BootWardrobeGradients() {
  return (
    <svg width="0" height="0" className="absolute" aria-hidden="true">
      <defs>
        {(Object.keys(bootWardrobePalette) as BootWardrobeTone[]).map((tone) => (
          <linearGradient key={tone} id={toneIdOf(tone)} x2="1" y2="1">
            <stop stopColor={bootWardrobePalette[tone][0]} />
            <stop offset="1" stopColor={bootWardrobePalette[tone][1]} />
          </linearGradient>
        ))}
      </defs>
    </svg>
  );
}

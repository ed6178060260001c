import { type Box, spotlightOverlayPanels, type ViewportSize } from './spotlight';

const dimStyle = 'absolute bg-scrim backdrop-blur-[2px]';

/** The control in the light is seen but cannot be pressed. */
export function TourDimming({ spotlight, viewport }: { spotlight: Box | null; viewport: ViewportSize }) {
  if (spotlight === null) return <div aria-hidden="true" className={`${dimStyle} inset-0`} />;
  const { top, left, width, height } = spotlight;
  const [above, atLeft, atRight, below] = spotlightOverlayPanels(spotlight, viewport);
  return (
    <div aria-hidden="true">
      <div className={dimStyle} style={above} />
      <div className={dimStyle} style={atLeft} />
      <div className={dimStyle} style={atRight} />
      <div className={dimStyle} style={below} />
      <div className="absolute" style={{ top, left, width, height }} />
      <div
        className="pointer-events-none absolute rounded-bar border-[3px] border-action"
        style={{ top, left, width, height }}
      />
    </div>
  );
}

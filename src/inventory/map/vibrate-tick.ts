const tickMs = 8;

/** Felt by the finger when a press has begun something; phones without it stay still. */
export function vibrateTick(): void {
  navigator.vibrate?.(tickMs);
}

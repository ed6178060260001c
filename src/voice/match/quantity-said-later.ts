import { parseSpokenProductCommand } from '../command/spoken-command';
import { saysHowMany } from '../command/spoken-quantity';
import type { VoiceOptionMatch } from './option-score';
import { isQuantityDoubtful, type VoiceDecision } from './voice-decision';

/** «2345», a pause, «пять штук»: what was decided before, with this quantity. Null if the phrase says anything else. */
export function addQuantitySaidLater(
  { option }: VoiceOptionMatch,
  decision: VoiceDecision,
  text: string,
): VoiceDecision | null {
  const { productQuery } = decision.command;
  // The word between them keeps their numbers apart.
  const command = parseSpokenProductCommand(`${productQuery} и ${text}`);
  const isQuantityAlone =
    command.productQuery === productQuery &&
    command.quantitySource !== 'rejected' &&
    saysHowMany(command) &&
    !isQuantityDoubtful(option, command);
  return isQuantityAlone ? { ...decision, command, quantity: command.quantity, transcript: text } : null;
}

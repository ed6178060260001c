import { voiceLevelPollMs, voiceLevelSmoothing, voiceSpeechLevelThreshold } from '../voice-settings';

/** The hall talks too: only what stands out from its quietest moment of late is the seller. */
const quietestOfMs = 3_000;
const timesLouderThanHall = 2;

export interface HeardLevel {
  level: number;
  isSpeech: boolean;
}

/** Takes the loudness of each moment in turn. */
export function createSpeechDetector(): (loudness: number) => HeardLevel {
  const recent: number[] = [];
  let level = 0;
  return (loudness) => {
    level = level * voiceLevelSmoothing + loudness * (1 - voiceLevelSmoothing);
    const quietest = recent.length > 0 ? Math.min(...recent) : 0;
    recent.push(level);
    if (recent.length > quietestOfMs / voiceLevelPollMs) recent.shift();
    return { level, isSpeech: level >= voiceSpeechLevelThreshold && level >= quietest * timesLouderThanHall };
  };
}

import { clampCurtainDuration, parseCurtainDurationInput } from './curtainDuration';

/** A travel time while someone works on it. */
export interface DurationDraft {
  /** As it stands in the field, in ASCII digits. */
  text: string;
  /** The last duration that the text stood for: steps count from here. */
  seconds: number;
  /** The device was told this very draft. Whatever changes it makes it a new one. */
  isApplied?: true;
}

export function draftOf(seconds: unknown): DurationDraft {
  const nearest = clampCurtainDuration(seconds);
  return { text: String(nearest), seconds: nearest };
}

export function typeInto({ seconds }: DurationDraft, text: string): DurationDraft {
  return { text, seconds: parseCurtainDurationInput(text) ?? seconds };
}

export const stepBy = ({ seconds }: DurationDraft, step: number) => draftOf(seconds + step);

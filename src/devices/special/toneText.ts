import { readableOn } from '../../theme/color';
import type { Theme } from '../../theme/palettes';

export type Tone = 'accent' | 'success' | 'warning' | 'danger';

/** A tone for words: where it is too faint to be read, the icon or dot beside them carries it alone. */
export function toneText(theme: Readonly<Theme>, tone: Tone): string {
  return readableOn(theme.surface, theme[tone], theme.textPrimary);
}

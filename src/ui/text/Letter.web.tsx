import type { LetterProps } from './Letter';

/** Without what a text needs: reading direction, selection, presses. */
export const Letter: typeof import('./Letter').Letter = ({
  letter,
  font,
  size,
  color,
}: LetterProps) => (
  <span
    aria-hidden
    style={{
      flexShrink: 0,
      font: `normal ${size}px ${font}`,
      color,
      textAlign: 'start',
      userSelect: 'none',
    }}
  >
    {letter}
  </span>
);

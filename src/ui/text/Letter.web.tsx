import type * as native from './Letter';

/** Without what a text needs: reading direction, selection, presses. */
export const Letter: typeof native.Letter = ({ letter, font, size, color }) => (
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

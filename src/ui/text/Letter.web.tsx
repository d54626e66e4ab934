import type * as native from './Letter';

/** A plain element: an icon needs neither reading direction nor selection, and a screen has dozens. */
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

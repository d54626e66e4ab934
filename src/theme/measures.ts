/** Distances inside and between things. `screen` is the margin of a screen's content. */
export const space = { hair: 2, tiny: 4, small: 8, medium: 12, large: 16, screen: 16, huge: 24 };

export const radius = { small: 8, medium: 12, large: 18, sheet: 24, round: 999 };

/** Text sizes; `body` is the base of every text. */
export const textSize = {
  tiny: 11,
  small: 12,
  note: 13,
  body: 15,
  title: 17,
  heading: 20,
  figure: 28,
};

/** A bold weight is a family of its own: `fontWeight` would smear the regular one. */
export const font = { regular: 'Font1', bold: 'Font1-Bold' };

/** How wide the content of a screen grows on a tablet, without its margins. */
export const columnWidth = 760;

/** The least height and width of whatever is pressed. */
export const touchSize = 44;

/** Shadows by how far a thing stands above the screen. */
export const elevation = {
  card: { boxShadow: '0 1px 3px rgba(0,0,0,0.08)' },
  raised: { boxShadow: '0 4px 14px rgba(0,0,0,0.14)' },
};

/** These devices show in their dialog what was asked of them, not in the header of their card. */
export const NO_COMMANDS = Object.freeze({ pending: {}, errors: {} });

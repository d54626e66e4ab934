/** The files behind the families that `font` names. The start-up run loads them. */
export const fontFiles: Record<string, number> = {
  Font1: require('./assets/Vazirmatn-Regular.ttf'),
  'Font1-Bold': require('./assets/Vazirmatn-Bold.ttf'),
};

import { Platform, type ViewStyle } from 'react-native';

const hidden: ViewStyle = {};

/** `inset` draws the ring inside the control, for rows whose surroundings would cut it off. */
export function webFocusStyle(color?: string, visible = false, inset = false): ViewStyle {
  if (Platform.OS !== 'web' || !visible || !color) return hidden;
  return {
    outlineColor: color,
    outlineStyle: 'solid',
    outlineWidth: 2,
    outlineOffset: inset ? -3 : 2,
  };
}

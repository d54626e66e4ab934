import type { Registration } from '../../core/model/types';

/** What the widget of a device receives. */
export interface DeviceWidgetProps {
  /** As the card shows it: the source of names and labels. */
  registration: Registration;
  /** The live copy with its access context: the source of state and rights. */
  reg: Registration;
  /** Draw the marker of the floor plan instead of the card. */
  float: boolean;
  onLongPress?: () => void;
  /** Absent where the device has no menu. */
  onMorePress?: () => void;
  loadingMore?: boolean;
}

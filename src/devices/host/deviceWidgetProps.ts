import type { Registration } from '../../core/model/types';
import type { DeviceIcon } from '../presentation';

/** What the widget of a device receives. */
export interface DeviceWidgetProps extends DeviceIcon {
  /** The device as the live home holds it. */
  reg: Registration;
  /** Draw the marker of the floor plan instead of the card. */
  float: boolean;
  onLongPress?: () => void;
  /** Absent where the device has no menu. */
  onMorePress?: () => void;
  loadingMore?: boolean;
}

import { useEffect, useLayoutEffect, useState } from 'react';
import { deviceControlAccess } from '../../core/model/access';
import type { Registration } from '../../core/model/types';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { useStore } from '../../core/shapes/useStore';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { i18n } from '../../i18n/i18n';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { DeviceFirmwareScope } from '../firmware/DeviceFirmwareScope';
import { useInteractionOwner } from '../interaction/useInteractionOwner';
import { createLiveDevice, type LiveDeviceInput } from './createLiveDevice';
import { deviceTypeOf } from './deviceTypes';
import type { DeviceWidgetProps } from './deviceWidgetProps';
import { type KeptDevice, keptDeviceOf } from './keptDevice';
import { KeptDeviceProvider } from './KeptDeviceContext';

interface Props
  extends
    Omit<DeviceWidgetProps, 'reg'>,
    Pick<LiveDeviceInput, 'accessContext' | 'onLiveRegistration'> {
  /** The very record that the home lists; the card may show a changed copy of it. */
  sourceRegistration: Registration;
}

/** Keeps a device live and shows it with the widget of its type. */
export function HomeDevice(props: Props) {
  // A list may hand this very card to another device: nothing of the first one may remain.
  return <LiveDevice key={props.registration.pk} {...props} />;
}

function LiveDevice({
  registration,
  sourceRegistration,
  accessContext,
  onLiveRegistration,
  ...widgetProps
}: Props) {
  const { Widget, rules } = deviceTypeOf(registration);
  const { device, reg } = useLiveDevice({
    registration,
    source: sourceRegistration,
    accessContext,
    rules,
    onLiveRegistration,
  });
  if (!deviceControlAccess(reg).canView) {
    const message = i18n.t('home.deviceAccessUnavailable');
    return <AppRequestState compact state="permission" message={message} />;
  }
  return (
    <KeptDeviceProvider value={device}>
      <DeviceFirmwareScope reg={reg}>
        <Widget {...widgetProps} registration={registration} reg={reg} />
      </DeviceFirmwareScope>
    </KeptDeviceProvider>
  );
}

function useLiveDevice(input: LiveDeviceInput): { device: KeptDevice; reg: Registration } {
  const owner = useInteractionOwner();
  const [device] = useState(() =>
    keptDeviceOf(owner, input.registration.pk, () =>
      createLiveDevice(input, {
        socket: UserWebsocket.getInstance(),
        owner,
        capturePanelOwner: panelRuntime.capture,
      }),
    ),
  );
  useLayoutEffect(() => device.update(input), [device, input]);
  useEffect(() => device.show(), [device]);
  const held = useStore(device);
  return { device, reg: { ...held, __accessContext: input.accessContext } };
}

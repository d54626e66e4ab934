import type { ComponentType } from 'react';
import {
  type DeviceKindName,
  type DeviceOfRegistration,
  deviceKindOf,
} from '../../core/model/deviceKinds';
import type { DeviceIcon } from '../presentation';
import { SoravelRFDevice } from '../special/curtainGroup/SoravelRFDevice';
import { ContactlessDoorbellDevice } from '../special/doorbell/ContactlessDoorbellDevice';
import { ModbusGatewayDevice } from '../special/gateway/card/ModbusGatewayDevice';
import { BoilerDevice } from '../types/boiler/BoilerDevice';
import { BridgeDevice } from '../types/bridge/BridgeDevice';
import { CoolerDevice } from '../types/cooler/CoolerDevice';
import { CurtainDevice } from '../types/curtain/CurtainDevice';
import {
  CurtainAmbrelDevice,
  CurtainDHDevice,
  CurtainDVDevice,
  CurtainSHDevice,
  CurtainSVDevice,
  WCCurtainHDevice,
} from '../types/curtain/curtainVariants';
import { DimmerDevice } from '../types/dimmer/DimmerDevice';
import { DryerDevice } from '../types/dryer/DryerDevice';
import { HotelDevice, QuendaDevice } from '../types/hotelRoom/HotelDevice';
import { RGBStripDevice } from '../types/lightStrip/RGBStripDevice';
import { PlugTaviroDevice } from '../types/PlugTaviroDevice';
import { IRControlDevice } from '../types/remote/IRControlDevice';
import { RFControlDevice } from '../types/remote/RFControlDevice';
import { SlmDevice } from '../types/soundMonitor/SlmDevice';
import { SimpleToggleDevice } from '../types/SimpleToggleDevice';
import { ThermostatDevice } from '../types/thermostat/ThermostatDevice';
import type { DeviceWidgetProps } from './deviceWidgetProps';
import { NotSupportedDevice } from './NotSupportedDevice';

export interface DeviceType extends DeviceIcon {
  Widget: ComponentType<DeviceWidgetProps>;
}

type Icon = DeviceIcon['icon'];
const community =
  (Widget: DeviceType['Widget']) =>
  (icon: Icon): DeviceType => ({ Widget, icon, iconType: 'MaterialCommunityIcons' });
const toggle = community(SimpleToggleDevice);
const dimmer = community(DimmerDevice)('brightness-6');

/** How each kind of device looks and what shows it. */
const TYPES: Readonly<Record<DeviceKindName, DeviceType>> = {
  plug: toggle('power-plug'),
  switch1: toggle('lightbulb-outline'),
  switch2: toggle('lightbulb-group-outline'),
  switch3: toggle('lightbulb-group-outline'),
  switch4: toggle('lightbulb-group-outline'),
  cooler: community(CoolerDevice)('air-conditioner'),
  thermostat: { Widget: ThermostatDevice, icon: 'thermostat', iconType: 'MaterialIcons' },
  curtain: community(CurtainDevice)('curtains'),
  meteringPlug: community(PlugTaviroDevice)('power-socket-eu'),
  lightStrip: community(RGBStripDevice)('led-strip-variant'),
  soundMonitor: community(SlmDevice)('waveform'),
  infraredRemote: community(IRControlDevice)('remote-tv'),
  bathroomSwitch: toggle('light-switch'),
  dimmer,
  doubleDimmer: dimmer,
  bridge: community(BridgeDevice)('router-wireless'),
  verticalCurtain: community(CurtainSVDevice)('curtains'),
  doubleVerticalCurtain: community(CurtainDVDevice)('curtains'),
  mixedCurtain: community(CurtainAmbrelDevice)('curtains'),
  relayBox: toggle('electric-switch'),
  horizontalCurtain: community(CurtainSHDevice)('curtains'),
  doubleHorizontalCurtain: community(CurtainDHDevice)('curtains'),
  radioRemote: community(RFControlDevice)('remote'),
  boiler: community(BoilerDevice)('water-boiler'),
  bathroomCurtain: community(WCCurtainHDevice)('curtains'),
  hotelRoom: { Widget: HotelDevice, icon: 'hotel', iconType: 'MaterialIcons' },
  dryer: community(DryerDevice)('tumble-dryer'),
  hotelRoomWithTea: community(QuendaDevice)('home-thermometer-outline'),
  curtainGroup: community(SoravelRFDevice)('remote'),
  doorbell: community(ContactlessDoorbellDevice)('doorbell-video'),
  gateway: community(ModbusGatewayDevice)('server-network'),
  unknown: { Widget: NotSupportedDevice, icon: 'devices-other', iconType: 'MaterialIcons' },
};

export function deviceTypeOf(registration: DeviceOfRegistration): DeviceType {
  return TYPES[deviceKindOf(registration).name];
}

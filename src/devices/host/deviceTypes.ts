import type { ComponentType } from 'react';
import {
  type DeviceKindName,
  type DeviceOfRegistration,
  deviceKindOf,
} from '../../core/model/deviceKinds';
import type { DeviceIcon } from '../presentation';
import { SoravelRFDevice } from '../special/soravel/SoravelRFDevice';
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
import { HotelDevice, QuendaDevice } from '../types/hotel/HotelDevice';
import { RGBStripDevice } from '../types/rgbStrip/RGBStripDevice';
import { PlugTaviroDevice } from '../types/PlugTaviroDevice';
import { IRControlDevice } from '../types/remote/IRControlDevice';
import { RFControlDevice } from '../types/remote/RFControlDevice';
import { SlmDevice } from '../types/slm/SlmDevice';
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
  taviroPlug: community(PlugTaviroDevice)('power-socket-eu'),
  rgbStrip: community(RGBStripDevice)('led-strip-variant'),
  slm: community(SlmDevice)('waveform'),
  irRemote: community(IRControlDevice)('remote-tv'),
  wcSwitch: toggle('light-switch'),
  singleDimmer: dimmer,
  dualDimmer: dimmer,
  bridge: community(BridgeDevice)('router-wireless'),
  svCurtain: community(CurtainSVDevice)('curtains'),
  dvCurtain: community(CurtainDVDevice)('curtains'),
  ambrelCurtain: community(CurtainAmbrelDevice)('curtains'),
  relayBox: toggle('electric-switch'),
  shCurtain: community(CurtainSHDevice)('curtains'),
  dhCurtain: community(CurtainDHDevice)('curtains'),
  rfRemote: community(RFControlDevice)('remote'),
  boiler: community(BoilerDevice)('water-boiler'),
  wcCurtain: community(WCCurtainHDevice)('curtains'),
  hotel: { Widget: HotelDevice, icon: 'hotel', iconType: 'MaterialIcons' },
  dryer: community(DryerDevice)('tumble-dryer'),
  quenda: community(QuendaDevice)('home-thermometer-outline'),
  soravel: community(SoravelRFDevice)('remote'),
  doorbell: community(ContactlessDoorbellDevice)('doorbell-video'),
  modbus: community(ModbusGatewayDevice)('server-network'),
  unknown: { Widget: NotSupportedDevice, icon: 'devices-other', iconType: 'MaterialIcons' },
};

export function deviceTypeOf(registration: DeviceOfRegistration): DeviceType {
  return TYPES[deviceKindOf(registration).name];
}

import {
  requestState,
  publicWords,
  accessibility,
  color,
  number,
  moment,
  general,
  app,
  chat,
  permission,
  error,
  intro,
  form,
  confirm,
} from './en/common';
import { auth, startup } from './en/auth';
import { calendar } from './en/calendar';
import { home } from './en/home';
import { firmwarePolicy, doorbell, soravel, bridgeStatus } from './en/devices';
import { modbusGateway } from './en/modbusGateway';
import { sceneBuilder, scenes } from './en/scenes';
import { actionGuide, triggerGuide } from './en/sceneGuides';
import { products } from './en/products';
import { camera, music } from './en/media';
import { account, access } from './en/account';

export const en = {
  rtl: false,
  firmwarePolicy,
  requestState,
  public: publicWords,
  accessibility,
  color,
  number,
  moment,
  general,
  auth,
  app,
  startup,
  home,
  access,
  products,
  camera,
  music,
  sceneBuilder,
  scenes,
  actionGuide,
  triggerGuide,
  calendar,
  account,
  chat,
  permission,
  error,
  intro,
  form,
  doorbell,
  soravel,
  bridgeStatus,
  modbusGateway,
  confirm,
} as const;

import { liveHome } from '../family/liveHome';
import { firmwareGate } from '../firmwareGate';
import type { PlainRecord } from '../model/types';
import { type NoticeType, showNotice } from '../notices';
import { panelRuntime } from '../panel/panelRuntime';
import { restartApp } from '../restartApp';
import type { UserWebSocketMessage } from './protocol';
import type { UserWebSocketSubscriptions } from './subscriptions';

/** Hands a message to those who follow its device or scene. False when ignored. */
export function handleMessage(
  message: UserWebSocketMessage,
  subscriptions: UserWebSocketSubscriptions,
): boolean {
  if (!message.ok) {
    if (message.reason !== 'unknown-command') {
      console.warn(`Ignored malformed WebSocket message: ${message.reason}`);
    }
    return false;
  }
  switch (message.command) {
    case 'notification':
      presentNotification(message.payload);
      return true;
    case 'refresh':
      restartApp('websocket-refresh').catch(() =>
        console.warn('Unable to refresh after WebSocket request'),
      );
      return true;
    case 'error':
      if (!panelRuntime.getSnapshot().enabled) firmwareGate().handleError(message.payload);
      break;
    case 'new_state':
      liveHome.takeReport(message.payload.registration);
      break;
    case 'settings_update':
      liveHome.takeSettings(message.entityId, message.payload.settings);
      break;
    case 'update_scene':
    case 'firmware_update':
      break;
  }
  subscriptions.publish(message.command, message.entityId, message.payload);
  return true;
}

const NOTICE_TYPES: readonly NoticeType[] = ['success', 'warning', 'danger', 'info'];

/** What is no text is left out: drawing it would break the screen. */
function presentNotification({ message, description, type }: PlainRecord): void {
  const texts = [message, description].filter((text) => typeof text === 'string' && text !== '');
  if (typeof texts[0] !== 'string') return;
  try {
    showNotice({
      message: texts[0],
      ...(typeof texts[1] === 'string' && { description: texts[1] }),
      type: NOTICE_TYPES.find((known) => known === type) ?? 'info',
      canWait: true,
    });
  } catch {
    console.warn('Unable to present WebSocket notification');
  }
}

import { expect, it } from 'vitest';
import { mayImport } from './floors.ts';

it.each([
  ['src/home/HomeScreen.tsx', '../ui/text/AppText', true],
  ['src/home/HomeScreen.tsx', '../scenes/SceneCard', true],
  ['src/home/rooms/Room.tsx', './Lamp', true],
  ['src/ui/lists/List.tsx', '../../home/HomeScreen', false],
  // A room inside core/ may carry the name of a higher folder.
  ['src/core/api/client.ts', '../panel/panelRuntime', true],
  ['src/core/api/endpoints/zoneApi.ts', '../../family/liveHome', true],
  ['src/core/panel/panelRuntime.ts', '../api/client', false],
  ['src/core/family/liveHome.ts', '../language', false],
  ['src/core/notices.ts', './session/sessionStore', false],
  ['src/core/panel/panelRuntime.test.ts', '../api/client', true],
  ['src/core/api/client.ts', '../../panel/PanelScreen', false],
  ['src/i18n/i18n.ts', '../platform/reload', false],
  ['src/app/App.tsx', '../../cloud/seed', false],
  ['src/core/socket/socket.test.ts', '../../../cloud/server', true],
])('%s may import %s: %s', (file, address, may) => {
  expect(mayImport(file, address)).toBe(may);
});

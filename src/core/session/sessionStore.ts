import { selectedFamilyStore } from '../storage/selectedFamilyStore';
import { storage } from '../storage/storage';
import { createSessionController } from './createSessionController';

const TOKEN = 'authToken';
const REVOKED = 'auth_session_revoked';

/** The one signed-in session of the app. */
export const sessionStore = createSessionController({
  readToken: () => storage.secure.getOrDrop(TOKEN),
  writeToken: (token) => storage.secure.set(TOKEN, token),
  removeToken: () => storage.secure.remove(TOKEN),
  isRevoked: () => storage.data.get(REVOKED),
  markRevoked: () => storage.data.set(REVOKED, true),
  clearRevoked: () => storage.data.remove(REVOKED),
  clearFamily: () => selectedFamilyStore.remove(),
});

import { loadAsync } from 'expo-font';
import { fontFiles } from '../../theme/fonts';
import { createFontLoader } from './fontLoader';

export const appFont = createFontLoader(() => loadAsync(fontFiles));

// Plain JavaScript: Babel reads it before anything can translate.
const EXPO = 'expo/internal/babel-preset';

/** Expo's own preset adds the same plugin without options, and so the source text of every worklet. */
const workletsForBrowsers = () => ({
  plugins: [['react-native-worklets/plugin', { omitNativeOnlyData: true }]],
});

export default (api) =>
  api.caller((caller) => caller?.platform === 'web')
    ? { presets: [workletsForBrowsers, [EXPO, { worklets: false, reanimated: false }]] }
    : { presets: [EXPO] };

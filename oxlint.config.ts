import { defineConfig } from 'oxlint';

/** What browsers and Node have and Android's JavaScript engine lacks; types and browser tests do not notice. */
const missingOnAndroid = [
  { property: 'toSorted' },
  ...['PluralRules', 'RelativeTimeFormat', 'ListFormat', 'Segmenter', 'Locale'].map((property) => ({
    object: 'Intl',
    property,
  })),
  { object: 'Uint8Array', property: 'fromBase64' },
].map((entry) => ({ ...entry, message: "Android's JavaScript engine has none." }));

const browserOnly = ['window', 'document', 'location', 'navigator', 'localStorage'];

export default defineConfig({
  plugins: ['typescript', 'import', 'react', 'unicorn', 'promise', 'oxc'],
  categories: { correctness: 'error' },
  rules: {
    eqeqeq: ['error', 'always', { null: 'ignore' }],
    'no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    'import/no-cycle': ['error', { ignoreTypes: false }],
    'typescript/no-explicit-any': 'error',
    'typescript/no-floating-promises': 'error',
    'typescript/no-misused-promises': 'error',
    'typescript/switch-exhaustiveness-check': 'error',
    'typescript/no-non-null-assertion': 'off',
    'typescript/consistent-type-imports': 'error',
  },
  overrides: [
    {
      files: ['src/**'],
      rules: {
        'import/no-nodejs-modules': 'error',
        'react/rules-of-hooks': 'error',
        'react/unsupported-syntax': 'error',
        'no-restricted-properties': [
          'error',
          ...missingOnAndroid,
          {
            object: 'Alert',
            property: 'alert',
            message: 'A browser shows nothing: use the dialogs of the kit.',
          },
        ],
        'no-restricted-globals': [
          'error',
          { name: 'Temporal', message: "Android's JavaScript engine has none." },
          ...browserOnly.map((name) => ({
            name,
            message: 'Phones have none: this belongs into a .web.ts twin.',
          })),
        ],
      },
    },
    {
      files: ['src/**/*.web.ts', 'src/**/*.web.tsx', 'src/**/*.test.ts'],
      rules: { 'no-restricted-globals': 'off', 'no-restricted-properties': 'off' },
    },
    {
      files: ['**/*.test.ts'],
      rules: { 'import/no-nodejs-modules': 'off', 'typescript/unbound-method': 'off' },
    },
  ],
});

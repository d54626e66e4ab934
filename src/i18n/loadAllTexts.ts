import { loadTexts } from './i18n';

// For tests, which change the language without waiting.
await loadTexts('en');

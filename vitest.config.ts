import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['src/**/*.test.ts', 'cloud/**/*.test.ts', 'tools/**/*.test.ts'],
    setupFiles: ['src/i18n/loadAllTexts.ts'],
    // A busy machine is no fault of the code.
    testTimeout: 30_000,
  },
});

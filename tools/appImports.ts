import { registerHooks } from 'node:module';
import path from 'node:path';

// The app's own imports carry no file ending, and Node wants one. Whoever imports this file can
// import those of src/ afterwards, with `await import()`.
const source = new URL('../src', import.meta.url).href;
registerHooks({
  resolve: (specifier, context, next) => {
    const isOurs = specifier.startsWith('.') && context.parentURL?.startsWith(source);
    return next(isOurs && !path.extname(specifier) ? `${specifier}.ts` : specifier, context);
  },
});

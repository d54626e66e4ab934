import { bundleForBrowser } from './bundle.ts';
import { startLocalCloud } from './localCloud.ts';
import { fail } from './processes.ts';

const edition = process.argv.includes('--panel') ? 'panel' : 'phone';

console.log(`Building the ${edition} edition (half a minute the first time) …`);
const app = await bundleForBrowser(edition);
if (!app.ok) fail(`${app.output}\nThe app could not be built.`);

const cloud = await startLocalCloud({
  app: app.folder,
  port: Number(process.env.PORT ?? 4600),
  lively: true,
}).catch((error: Error) => fail(error.message));

console.log(`
The app runs at ${cloud.url}
Sign in with +44 7700900101 and the password owner-pass
Ctrl+C stops it.`);

process.on('SIGINT', () => void cloud.stop());
process.on('SIGTERM', () => void cloud.stop());
await cloud.ended;

import { addressForPhones, PORT } from './addresses.ts';
import { bundleForBrowser, panelPIN } from './bundle/bundle.ts';
import { startLocalCloud } from './localCloud.ts';
import { fail } from './processes.ts';

const edition = process.argv.includes('--panel') ? 'panel' : 'phone';

console.log(`Building the ${edition} edition, unless it is up to date …`);
const app = await bundleForBrowser(edition);
if (!app.ok) fail(`${app.output}\nThe app could not be built.`);

const cloud = await startLocalCloud({
  app: app.folder,
  // So that phones of the same network reach it as well.
  host: process.env.HOST || '0.0.0.0',
  port: PORT,
  lively: true,
  language: 'fa',
}).catch((error: Error) => fail(error.message));

const { port } = new URL(cloud.url);
const forPhones = addressForPhones(port);
console.log(`
The app:     http://localhost:${port}
Sign in:     phone number 7700900101, password owner-pass
${edition === 'panel' ? `Panel PIN:   ${panelPIN}\n` : ''}${forPhones ? `For phones:  ${forPhones} is the service that \`npm run android\` builds in\n` : ''}
Ctrl+C stops it.`);

process.on('SIGINT', () => void cloud.stop());
process.on('SIGTERM', () => void cloud.stop());
await cloud.ended;

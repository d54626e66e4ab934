import { PORT } from './addresses.ts';
import { environmentOf, panelPIN } from './bundle/bundle.ts';
import { startLocalCloud } from './localCloud.ts';
import { fail, hand } from './processes.ts';

const cloud = await startLocalCloud({ port: PORT, lively: true, language: 'fa' }).catch(
  (error: Error) => fail(error.message),
);
console.log(`The local cloud runs at ${cloud.url}; sign in with 7700900101 and owner-pass.`);

const edition = process.argv.includes('--panel') ? 'panel' : 'phone';
if (edition === 'panel') console.log(`The PIN of the panel's administrator is ${panelPIN}.`);
process.exitCode = await hand('expo', ['start', '--web', '--offline'], {
  ...environmentOf(edition),
  SERVER_URL: cloud.url,
});
await cloud.stop();

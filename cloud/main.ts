import { startCloud } from './server.ts';

function portOf(name: string, usual: number | null): number | null {
  const value = process.env[name];
  if (value === undefined || value === '') return usual;
  const port = Number(value);
  if (!Number.isInteger(port) || port < 0 || port > 65_535) throw new Error(`${name} is no port`);
  return port;
}

const cloud = await startCloud({
  host: process.env.HOST || '127.0.0.1',
  port: portOf('PORT', 4600) ?? 4600,
  brand: process.env.BRAND || 'ORIVAN',
  app: process.env.APP || null,
  controlPort: portOf('CONTROL_PORT', null),
  seedLanguage: process.env.SEED_LANGUAGE === 'fa' ? 'fa' : 'en',
  lively: process.env.LIVELY === '1',
});
console.log(JSON.stringify({ url: cloud.url, control: cloud.control }));

const end = () => void cloud.close().then(() => process.exit(0));
process.once('SIGTERM', end).once('SIGINT', end).once('disconnect', end);

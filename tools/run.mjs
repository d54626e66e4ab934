// Starts every npm command. Plain JavaScript, because it must run on whatever Node is there:
// it installs the packages when they differ from the lock file, and hands over to the project's own Node.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const windows = process.platform === 'win32';
process.chdir(root);

/** npm notes in node_modules what it installed; a package missing there, or of another version, is out of date. */
function packagesAreCurrent() {
  const installedList = 'node_modules/.package-lock.json';
  if (!existsSync(installedList)) return false;
  const wanted = JSON.parse(readFileSync('package-lock.json', 'utf8')).packages;
  const installed = JSON.parse(readFileSync(installedList, 'utf8')).packages;
  return Object.entries(wanted).every(
    ([place, entry]) =>
      place === '' || entry.optional || installed[place]?.version === entry.version,
  );
}

function installPackages() {
  const began = Date.now();
  console.log('Installing packages (a minute or two the first time) …');
  const result = spawnSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    encoding: 'utf8',
    shell: windows,
  });
  if (result.status !== 0) {
    console.error(result.error?.message ?? (result.stderr || result.stdout).trim());
    console.error('The packages could not be installed.');
    process.exit(1);
  }
  console.log(`Packages installed in ${Math.round((Date.now() - began) / 1000)} s.`);
}

const [command, ...options] = process.argv.slice(2);
if (!packagesAreCurrent()) installPackages();

const bin = path.join(root, 'node_modules', '.bin');
const node = path.join(root, 'node_modules', 'node', 'bin', windows ? 'node.exe' : 'node');
const child = spawn(node, [path.join('tools', `${command}.ts`), ...options], {
  stdio: 'inherit',
  env: {
    ...process.env,
    PATH: bin + path.delimiter + process.env.PATH,
    EXPO_NO_TELEMETRY: '1',
    NODE_OPTIONS: `${process.env.NODE_OPTIONS ?? ''} --disable-warning=ExperimentalWarning`,
  },
});
// The terminal sends Ctrl+C to the child as well; we only wait for it to tidy up.
process.on('SIGINT', () => {});
process.on('SIGTERM', () => child.kill('SIGTERM'));
// npm does not pass on its own end; without a parent we are such an orphan.
const parent = process.ppid;
setInterval(() => process.ppid !== parent && child.kill('SIGTERM'), 1000).unref();
child.on('error', (error) => {
  console.error(`The project's own Node did not start: ${error.message}`);
  process.exit(1);
});
child.on('exit', (code, signal) => process.exit(code ?? (signal === 'SIGINT' ? 130 : 1)));

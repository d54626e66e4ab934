import { availableParallelism } from 'node:os';
import { journeys, sideBySide, type Check } from './checks/checks.ts';
import { fail } from './processes.ts';

const checks: Record<string, Check> = { ...sideBySide, journeys };
const [only, ...options] = process.argv.slice(2);
if (only && !checks[only]) {
  fail(`There is no check "${only}". There are ${Object.keys(checks).join(', ')}.`);
}

const total = { passed: 0, failed: 0 };
const complaints: string[] = [];

async function perform([name, check]: [string, Check]): Promise<void> {
  console.log(`  ${name} …`);
  const began = performance.now();
  const result = await check(options).catch((error: unknown) => ({
    passed: 0,
    failed: 1,
    output: String(error),
  }));
  const seconds = ((performance.now() - began) / 1000).toFixed(1);
  console.log(`${result.failed ? '✗' : '✓'} ${name} (${seconds} s)`);
  total.passed += result.passed;
  total.failed += result.failed;
  if (result.failed) {
    complaints.push(`── ${name}: \`npm test -- ${name}\` runs it alone\n${result.output}`);
  }
}

if (only) {
  await perform([only, checks[only]!]);
} else {
  const waiting = Object.entries(sideBySide);
  // Bundlers and test runners use several cores themselves.
  const lanes = Math.ceil(availableParallelism() / 2);
  const lane = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) await perform(next);
  };
  await Promise.all(Array.from({ length: lanes }, lane));
  await perform(['journeys', journeys]);
}

if (complaints.length) console.log(`\n${complaints.join('\n\n')}`);
console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exitCode = total.failed ? 1 : 0;

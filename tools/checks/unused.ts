import { globSync, readFileSync } from 'node:fs';

/** The app itself does not use these. They are offered on purpose, so that new code finds a whole set. */
const OFFERED = new Set([
  // The kit: rows, fields and headers for every kind of screen.
  'AppOutlineIcon',
  'AppListItem',
  'AppListItemSeparator',
  'AppIconSubmitButton',
  'AppSwitchField',
  'AppTimePickerField',
  'useMessage',
  'getStackScreenStyle',
  // What a gateway tells of its datapoints, also where the app keeps no history to draw.
  'MODBUS_GATEWAY_SEMANTICS',
  'shouldShowModbusGatewayHistoryPreview',
  'resolveModbusGatewayHistoryChart',
  // The rules for homes, channels and panels.
  'viewableZoneRegistrations',
  'normalizeValidDeepFamily',
  'mergeChannelData',
  'channelPatchAcknowledged',
  'panelRoutes',
  // The journeys name the app's texts by it.
  'Translate',
]);

const EXPORT =
  /^export (?:default )?(?:async )?(?:const|let|function\*?|class|interface|type) ([\w$]+)/gm;
/** Strings are matched as well, and kept: one may hold what looks like a comment. */
const COMMENT = /('(?:\\.|[^'\\\n])*')|\/\*[\s\S]*?\*\/|\/\/.*$/gm;
const WORD = /[\w$]+/g;

/** Whether the place or the name of a file says that it serves tests alone. */
const isForTests = (file: string) => /\.test\.ts$|^e2e\b|\bfake[A-Z]|\btestClient\./.test(file);
/** The same for a file and its twin for the browser. */
const moduleOf = (file: string) => file.replace(/(\.web)?\.\w+$/, '');

/**
 * One line for each export that no other file mentions, or tests alone. What its own file uses as well
 * counts as used.
 */
export function unusedExports(sources: ReadonlyMap<string, string>): string[] {
  const users = new Map<string, string[]>();
  const files = Array.from(sources, ([file, source]) => {
    const code = source.replace(COMMENT, '$1');
    const words = code.match(WORD) ?? [];
    for (const word of new Set(words)) users.set(word, [...(users.get(word) ?? []), file]);
    return { file, code, words };
  });
  return files.flatMap(({ file, code, words }) =>
    Array.from(code.matchAll(EXPORT), ([, name = '']) => name).flatMap((name) => {
      const others = users.get(name)?.filter((user) => moduleOf(user) !== moduleOf(file)) ?? [];
      const isUsed =
        others.some((user) => isForTests(file) || !isForTests(user)) ||
        words.filter((word) => word === name).length > 1;
      if (isUsed || OFFERED.has(name)) return [];
      return `${file} exports ${name}, which ${others.length ? 'tests alone use' : 'nobody uses'}`;
    }),
  );
}

export function unusedCode(): string[] {
  const files = globSync(['{src,cloud,tools,e2e}/**/*.{ts,tsx,mjs}', '*.{ts,js}']);
  return unusedExports(new Map(files.map((file) => [file, readFileSync(file, 'utf8')])));
}
